require 'json'

package = JSON.parse(File.read(File.join(__dir__, 'package.json')))

Pod::Spec.new do |s|
  s.name = 'PhoneUpload'
  s.version = package['version']
  s.summary = package['description']
  s.homepage = 'https://valdro.example'
  s.license = { :type => 'Proprietary', :text => 'All rights reserved' }
  s.author = 'Valdro'
  s.source = { :path => '.' }
  s.source_files = 'ios/**/*.swift'
  s.ios.deployment_target = '14.0'
  s.dependency 'Capacitor'
  s.swift_version = '5.1'
end
