export interface StreamFrame {
  event: string;
  data: string;
}

function readFrame(text: string): StreamFrame {
  const valuesOf = (field: string) =>
    text
      .split('\n')
      .filter((line) => line.startsWith(field))
      .map((line) => line.slice(field.length).trim());
  return { event: valuesOf('event:').at(-1) ?? 'message', data: valuesOf('data:').join('\n') };
}

/** Hands on each complete frame, and answers the rest, which goes in front of the next chunk. */
export function consumeSseFrames(buffer: string, onFrame: (frame: StreamFrame) => void): string {
  const frames = buffer.split('\n\n');
  const rest = frames.pop() ?? '';
  for (const frame of frames) onFrame(readFrame(frame));
  return rest;
}
