import Capacitor
import UIKit

/// Fetches a document and shows it in the phone's own viewer.
@objc(DocumentsPlugin)
public class DocumentsPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "DocumentsPlugin"
    public let jsName = "Documents"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "open", returnType: CAPPluginReturnPromise)
    ]

    /// Lives as long as what it shows.
    private var viewer: UIDocumentInteractionController?

    @objc func open(_ call: CAPPluginCall) {
        guard let address = call.getString("address"), let url = URL(string: address), let name = call.getString("name") else {
            return call.reject("A document needs an address and a name")
        }
        URLSession.shared.downloadTask(with: url) { file, response, error in
            guard let file = file, let status = (response as? HTTPURLResponse)?.statusCode, status < 400 else {
                return call.reject(error?.localizedDescription ?? "The document is not there", nil, error)
            }
            do {
                // The system deletes its own file when this block ends.
                let document = FileManager.default.temporaryDirectory.appendingPathComponent(name)
                try? FileManager.default.removeItem(at: document)
                try FileManager.default.moveItem(at: file, to: document)
                DispatchQueue.main.async { self.show(document, for: call) }
            } catch {
                call.reject(error.localizedDescription, nil, error)
            }
        }.resume()
    }

    private func show(_ document: URL, for call: CAPPluginCall) {
        let viewer = UIDocumentInteractionController(url: document)
        viewer.delegate = self
        self.viewer = viewer
        if viewer.presentPreview(animated: true) {
            call.resolve()
        } else {
            call.reject("The phone can't show this kind of document")
        }
    }
}

extension DocumentsPlugin: UIDocumentInteractionControllerDelegate {
    public func documentInteractionControllerViewControllerForPreview(_ controller: UIDocumentInteractionController) -> UIViewController {
        return bridge?.viewController ?? UIViewController()
    }
}
