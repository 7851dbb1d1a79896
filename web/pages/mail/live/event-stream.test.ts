/*
 * Sends the stream one byte per chunk, so the two bytes of "ë" and every blank line between events
 * arrive split.
 */
import { expect, test } from 'vitest';
import { consumeSseStream } from './event-stream.ts';

test('reads events that are cut anywhere, and skips those that it cannot read', async () => {
  const text =
    ': open\n\nevent: mail\ndata: {"from":\ndata: "Zoë"}\n\nevent: empty\n\ndata: {oops\n\ndata: 7\n\ndata: 8';
  const byteByByte = new ReadableStream<Uint8Array>({
    start(controller) {
      for (const byte of new TextEncoder().encode(text)) controller.enqueue(Uint8Array.of(byte));
      controller.close();
    },
  });
  // The closing `data: 8` has no blank line after it and is never handed on.
  const heard: unknown[] = [];
  await consumeSseStream(byteByByte.getReader(), (...event) => heard.push(event));
  expect(heard).toEqual([
    ['mail', { from: 'Zoë' }],
    ['message', 7],
  ]);
});
