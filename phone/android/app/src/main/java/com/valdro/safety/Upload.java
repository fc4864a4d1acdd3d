package com.valdro.safety;

import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URL;

/** One request whose body goes out as its parts arrive, so that no more than a part is ever held in memory. */
final class Upload {

    private static final int CONNECT_TIMEOUT = 60_000;

    private final HttpURLConnection connection;
    private final OutputStream body;

    Upload(String address, String contentType, long length, int timeout) throws IOException {
        connection = (HttpURLConnection) new URL(address).openConnection();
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

    void close() {
        connection.disconnect();
    }
}
