package com.valdro.safety;

import android.content.pm.PackageManager;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Tells whether this phone has a push service. It is one of Google's, which most phones in China lack or have switched off. */
@CapacitorPlugin(name = "PushService")
public class PushServicePlugin extends Plugin {

    @PluginMethod
    public void check(PluginCall call) {
        call.resolve(new JSObject().put("exists", exists()));
    }

    private boolean exists() {
        try {
            return getContext().getPackageManager().getApplicationInfo("com.google.android.gms", 0).enabled;
        } catch (PackageManager.NameNotFoundException missing) {
            return false;
        }
    }
}
