package com.valdro.safety;

import com.getcapacitor.plugin.util.CapacitorHttpUrlConnection;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URL;

/**
 * One request whose body goes out as its parts arrive. No more than a part is ever held in memory, so the phone has nothing
 * to send again by itself when the connection breaks ahead of the answer.
 */
final class Upload {

    private static final int CONNECT_TIMEOUT = 60_000;

    private final HttpURLConnection connection;
    private final OutputStream body;

    Upload(String address, String contentType, long length, int timeout) throws IOException {
        // As for all other calls, Capacitor names the user's language to the server.
        connection = new CapacitorHttpUrlConnection((HttpURLConnection) new URL(address).openConnection()).getHttpConnection();
        connection.setConnectTimeout(CONNECT_TIMEOUT);
        // On a slow line the phone goes on sending for minutes after it has taken the last part.
        connection.setReadTimeout(timeout);
        connection.setRequestMethod("POST");
        connection.setRequestProperty("Content-Type", contentType);
        connection.setDoOutput(true);
        connection.setFixedLengthStreamingMode(length);
        body = connection.getOutputStream();
    }

    void write(byte[] part) throws IOException {
        body.write(part);
    }

    /** Waits for the server's answer and returns its status. */
    int finish() throws IOException {
        body.close();
        return connection.getResponseCode();
    }

    String text() throws IOException {
        InputStream answer = connection.getResponseCode() < 400 ? connection.getInputStream() : connection.getErrorStream();
        if (answer == null) return "";
        ByteArrayOutputStream read = new ByteArrayOutputStream();
        byte[] part = new byte[8192];
        for (int size = answer.read(part); size >= 0; size = answer.read(part)) read.write(part, 0, size);
        return read.toString("UTF-8");
    }

    /** When the server has answered, by its own clock. */
    String date() {
        return connection.getHeaderField("Date");
    }

    void close() {
        connection.disconnect();
    }
}
