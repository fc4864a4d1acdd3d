package com.valdro.safety;

import android.graphics.drawable.ColorDrawable;
import android.graphics.drawable.InsetDrawable;
import android.os.Build;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebView;
import androidx.core.view.ViewCompat;
import androidx.core.view.WindowInsetsCompat;
import com.getcapacitor.Bridge;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.BridgeWebViewClient;
import java.io.ByteArrayInputStream;

/** Shows the app, and keeps the foreign pages that it shows in frames from acting as the app. */
public class MainActivity extends BridgeActivity {

    @Override
    protected void load() {
        registerPlugin(DocumentsPlugin.class);
        registerPlugin(PushServicePlugin.class);
        registerPlugin(UploadPlugin.class);
        keepClearBelow();
        super.load();
        getBridge().setWebViewClient(new OwnFilesOnly(getBridge()));
        // Every frame would find it, and could change the cookies of the app's own calls.
        getBridge().getWebView().removeJavascriptInterface("CapacitorCookiesAndroidInterface");
    }

    /** The phone's own keys and its keyboard would lie over the pages. */
    private void keepClearBelow() {
        ViewCompat.setOnApplyWindowInsetsListener(findViewById(android.R.id.content), (content, insets) -> {
            // Up to Android 10 nobody tells where the keyboard stands, only how much of the window is taken.
            int below = Build.VERSION.SDK_INT < Build.VERSION_CODES.R
                ? insets.getSystemWindowInsetBottom()
                : insets.getInsets(WindowInsetsCompat.Type.navigationBars() | WindowInsetsCompat.Type.ime()).bottom;
            // Until the keyboard has come up, its place has the page's colour; behind the keys the window stays black.
            int keys = insets.getStableInsets().bottom;
            content.setBackground(new InsetDrawable(new ColorDrawable(getColor(R.color.page)), 0, 0, 0, keys));
            // A background brings a padding of its own, so this one comes after it.
            content.setPadding(0, 0, 0, below);
            return insets.inset(0, 0, 0, below);
        });
    }

    /** The phone's files would stand at the app's own address too, and a document with a script could reach into the app. */
    private static class OwnFilesOnly extends BridgeWebViewClient {

        OwnFilesOnly(Bridge bridge) {
            super(bridge);
        }

        @Override
        public WebResourceResponse shouldInterceptRequest(WebView view, WebResourceRequest request) {
            String path = String.valueOf(request.getUrl().getPath());
            if (path.startsWith(Bridge.CAPACITOR_FILE_START) || path.startsWith(Bridge.CAPACITOR_CONTENT_START)) {
                return new WebResourceResponse("text/plain", "UTF-8", new ByteArrayInputStream(new byte[0]));
            }
            return super.shouldInterceptRequest(view, request);
        }
    }
}
