package com.valdro.safety;

import android.util.Base64;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;
import java.util.UUID;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** Sends what must not arrive twice, and files that are too large to cross from the web view in one piece. */
@CapacitorPlugin(name = "Upload")
public class UploadPlugin extends Plugin {

    private interface Step {
        JSObject run() throws Exception;
    }

    private final Map<String, Upload> running = new ConcurrentHashMap<>();
    private final ExecutorService threads = Executors.newCachedThreadPool();

    @PluginMethod
    public void start(PluginCall call) {
        answer(call, () -> {
            JSObject request = call.getData();
            Upload upload = new Upload(
                request.getString("address"), request.getString("contentType"), request.getLong("length"), request.getInt("timeout")
            );
            String id = UUID.randomUUID().toString();
            running.put(id, upload);
            return new JSObject().put("id", id);
        });
    }

    @PluginMethod
    public void write(PluginCall call) {
        answer(call, () -> {
            find(call).write(Base64.decode(call.getString("data"), Base64.DEFAULT));
            return new JSObject();
        });
    }

    @PluginMethod
    public void finish(PluginCall call) {
        answer(call, () -> {
            Upload upload = find(call);
            JSObject reply = new JSObject().put("status", upload.finish()).put("text", upload.text()).put("date", upload.date());
            running.remove(call.getString("id"));
            upload.close();
            return reply;
        });
    }

    @PluginMethod
    public void cancel(PluginCall call) {
        answer(call, () -> {
            Upload upload = running.remove(call.getString("id"));
            if (upload != null) upload.close();
            return new JSObject();
        });
    }

    private Upload find(PluginCall call) {
        Upload upload = running.get(call.getString("id"));
        if (upload == null) throw new IllegalStateException("This upload has ended");
        return upload;
    }

    /** Waiting for the network must not hold up the other plugins. */
    private void answer(PluginCall call, Step step) {
        threads.submit(() -> {
            try {
                call.resolve(step.run());
            } catch (Exception failure) {
                call.reject(failure.getLocalizedMessage(), failure.getClass().getSimpleName(), failure);
            }
        });
    }
}
