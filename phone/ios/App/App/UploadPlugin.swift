import Capacitor
import Foundation

/// Sends files that are too large to cross from the web view in one piece. The parts gather in a temporary file, which
/// the system then streams to the server.
@objc(UploadPlugin)
public class UploadPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "UploadPlugin"
    public let jsName = "Upload"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "start", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "write", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "finish", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "cancel", returnType: CAPPluginReturnPromise)
    ]

    private struct Upload {
        let request: URLRequest
        let file: URL
        var task: URLSessionTask?
    }

    private let queue = DispatchQueue(label: "upload")
    private var running: [String: Upload] = [:]

    @objc func start(_ call: CAPPluginCall) {
        guard let address = call.getString("address"), let url = URL(string: address),
              let contentType = call.getString("contentType"), let timeout = call.getDouble("timeout") else {
            return call.reject("An upload needs an address, a content type and a time limit")
        }
        var request = URLRequest(url: url, timeoutInterval: timeout / 1000)
        request.httpMethod = "POST"
        request.setValue(contentType, forHTTPHeaderField: "Content-Type")
        let id = UUID().uuidString
        let file = FileManager.default.temporaryDirectory.appendingPathComponent(id)
        queue.async {
            guard FileManager.default.createFile(atPath: file.path, contents: nil) else {
                return call.reject("The phone has no room for the file")
            }
            self.running[id] = Upload(request: request, file: file, task: nil)
            call.resolve(["id": id])
        }
    }

    @objc func write(_ call: CAPPluginCall) {
        queue.async {
            guard let upload = self.running[call.getString("id") ?? ""], let part = Data(base64Encoded: call.getString("data") ?? "") else {
                return call.reject("This upload has ended")
            }
            do {
                let handle = try FileHandle(forWritingTo: upload.file)
                defer { try? handle.close() }
                try handle.seekToEnd()
                try handle.write(contentsOf: part)
                call.resolve()
            } catch {
                call.reject(error.localizedDescription, nil, error)
            }
        }
    }

    @objc func finish(_ call: CAPPluginCall) {
        queue.async {
            let id = call.getString("id") ?? ""
            guard let upload = self.running[id] else {
                return call.reject("This upload has ended")
            }
            let task = URLSession.shared.uploadTask(with: upload.request, fromFile: upload.file) { data, response, error in
                self.queue.async { self.forget(id) }
                guard let response = response as? HTTPURLResponse else {
                    return call.reject(error?.localizedDescription ?? "The server has not answered", nil, error)
                }
                call.resolve([
                    "status": response.statusCode,
                    "text": String(decoding: data ?? Data(), as: UTF8.self),
                    "date": response.value(forHTTPHeaderField: "Date") ?? ""
                ])
            }
            self.running[id]?.task = task
            task.resume()
        }
    }

    @objc func cancel(_ call: CAPPluginCall) {
        queue.async {
            self.forget(call.getString("id") ?? "")
            call.resolve()
        }
    }

    private func forget(_ id: String) {
        guard let upload = running.removeValue(forKey: id) else { return }
        upload.task?.cancel()
        try? FileManager.default.removeItem(at: upload.file)
    }
}
