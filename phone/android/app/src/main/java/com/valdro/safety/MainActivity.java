package com.valdro.safety;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void load() {
        registerPlugin(DocumentsPlugin.class);
        super.load();
        // Every frame would find it, and a foreign page could change the cookies of the app's own calls.
        getBridge().getWebView().removeJavascriptInterface("CapacitorCookiesAndroidInterface");
    }
}
