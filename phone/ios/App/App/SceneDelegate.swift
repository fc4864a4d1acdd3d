import UIKit

/// Holds the window, into which the system puts the main storyboard.
class SceneDelegate: UIResponder, UIWindowSceneDelegate {

    var window: UIWindow?
}
