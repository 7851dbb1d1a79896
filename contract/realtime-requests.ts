declare module '#contract/requests.ts' {
  interface Requests {
    /** Sets the cookie by which the stream knows its session. Without this path, the stream opens all the same. */
    'GET /realtime/pass': { own: true };
    /** Comma-separated; without topics, the stream carries them all. */
    'GET /realtime/stream': { query: { topics?: string }; reply: Blob };
  }
}

export {};
