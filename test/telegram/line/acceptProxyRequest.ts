import type { Socket } from "node:net";

/** Who signs in to the proxy with this name never gets an answer. */
export const silentUser = "silent";

/** Plays a SOCKS5 or an HTTP proxy, as the client asks, that finds the same server behind every address. */
export function acceptProxyRequest(socket: Socket, serve: () => void): void {
  socket.on("error", () => socket.destroy());
  socket.once("data", (greeting) => {
    if (greeting.toString("latin1").startsWith("CONNECT ")) {
      socket.write("HTTP/1.1 200 Connected\r\n\r\n");
      serve();
    } else if (greeting.includes(passwordMethod, 2)) {
      socket.write(Buffer.of(5, passwordMethod));
      socket.once("data", (signIn) => {
        const name = signIn.toString("latin1", 2, 2 + signIn[1]!);
        if (name === silentUser) return;
        socket.write(Buffer.of(1, 0));
        connect(socket, serve);
      });
    } else {
      socket.write(Buffer.of(5, 0));
      connect(socket, serve);
    }
  });
}

const passwordMethod = 2;

function connect(socket: Socket, serve: () => void): void {
  socket.once("data", () => {
    socket.write(Buffer.of(5, 0, 0, 1, 0, 0, 0, 0, 0, 0));
    serve();
  });
}
