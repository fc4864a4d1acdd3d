package com.valdro.safety;

import android.content.Context;
import android.content.Intent;
import android.net.Uri;
import android.webkit.MimeTypeMap;
import androidx.core.content.FileProvider;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URL;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** Fetches a document and shows it in the phone's own viewer. */
@CapacitorPlugin(name = "Documents")
public class DocumentsPlugin extends Plugin {

    private static final int TIMEOUT = 60_000;

    private final ExecutorService threads = Executors.newCachedThreadPool();

    @PluginMethod
    public void open(PluginCall call) {
        threads.submit(() -> {
            try {
                // The system empties this folder when the phone runs out of room.
                File document = new File(getContext().getCacheDir(), call.getString("name"));
                fetch(call.getString("address"), document);
                show(document);
                call.resolve();
            } catch (Exception failure) {
                call.reject(failure.getLocalizedMessage(), failure.getClass().getSimpleName(), failure);
            }
        });
    }

    private static HttpURLConnection connect(String address) throws IOException {
        HttpURLConnection connection = (HttpURLConnection) new URL(address).openConnection();
        connection.setConnectTimeout(TIMEOUT);
        connection.setReadTimeout(TIMEOUT);
        return connection;
    }

    private static void fetch(String address, File document) throws IOException {
        HttpURLConnection connection = connect(address);
        // A connection follows the server elsewhere, but never from http to https.
        String elsewhere = connection.getResponseCode() / 100 == 3 ? connection.getHeaderField("Location") : null;
        if (elsewhere != null && elsewhere.startsWith("https:")) {
            connection.disconnect();
            connection = connect(elsewhere);
        }
        if (connection.getResponseCode() / 100 != 2) throw new IOException("The document is not there");
        try (InputStream answer = connection.getInputStream(); OutputStream file = new FileOutputStream(document)) {
            byte[] part = new byte[8192];
            for (int size = answer.read(part); size >= 0; size = answer.read(part)) file.write(part, 0, size);
        } finally {
            connection.disconnect();
        }
    }

    private void show(File document) {
        Context app = getContext();
        Uri address = FileProvider.getUriForFile(app, app.getPackageName() + ".fileprovider", document);
        String ending = document.getName().replaceFirst(".*\\.", "").toLowerCase();
        String kind = MimeTypeMap.getSingleton().getMimeTypeFromExtension(ending);
        getActivity().startActivity(new Intent(Intent.ACTION_VIEW)
            .setDataAndType(address, kind == null ? "*/*" : kind)
            .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION));
    }
}
