type Handler = (name: string, data: unknown) => void;

function handleEvent(text: string, handle: Handler): void {
  const values = (field: string) =>
    text.split('\n').flatMap((line) => (line.startsWith(field) ? line.slice(field.length).trim() : []));
  const data = values('data:').join('');
  try {
    if (data) handle(values('event:').at(-1) || 'message', JSON.parse(data));
  } catch {
    // One bad event does not end the stream.
  }
}

/** Reads server-sent events until the stream ends. `EventSource` cannot send a bearer token. */
export async function consumeSseStream(
  reader: ReadableStreamDefaultReader<Uint8Array>,
  handle: Handler,
): Promise<void> {
  const decoder = new TextDecoder();
  let unfinished = '';
  for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
    const events = (unfinished + decoder.decode(chunk.value, { stream: true })).split('\n\n');
    unfinished = events.pop() ?? '';
    for (const event of events) handleEvent(event, handle);
  }
}
