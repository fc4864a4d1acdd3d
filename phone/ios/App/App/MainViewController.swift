import Capacitor
import WebKit

/// Shows the app. The web view offers its way to the phone to every frame, and with it to the foreign pages that the app
/// shows in frames; here only the app's own page gets through.
class MainViewController: CAPBridgeViewController {

    /// Runs before the first page is loaded.
    override func capacitorDidLoad() {
        guard let phone = (bridge as? CapacitorBridge)?.webViewDelegationHandler else {
            fatalError("Without the bridge's handler, foreign pages can't be kept from it")
        }
        phone.contentController.removeAllScriptMessageHandlers()
        phone.contentController.add(OwnPageOnly(phone), name: "bridge")
        bridge?.registerPluginInstance(DocumentsPlugin())
        bridge?.registerPluginInstance(UploadPlugin())
    }
}

private class OwnPageOnly: NSObject, WKScriptMessageHandler {

    private let phone: WKScriptMessageHandler

    init(_ phone: WKScriptMessageHandler) {
        self.phone = phone
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        guard message.frameInfo.isMainFrame else { return }
        phone.userContentController(controller, didReceive: message)
    }
}
