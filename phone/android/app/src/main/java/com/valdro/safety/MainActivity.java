package com.valdro.safety;

import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedState) {
        registerPlugin(DocumentsPlugin.class);
        super.onCreate(savedState);
    }
}
