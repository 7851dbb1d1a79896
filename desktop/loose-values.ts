// Pages, feeds and state files can hand the main process anything at all.

export function memberOf(holder: unknown, name: string): unknown {
  return typeof holder === 'object' && holder !== null ? Reflect.get(holder, name) : undefined;
}

/** The member when it is text, else an empty text. */
export function textOf(holder: unknown, name: string): string {
  const member = memberOf(holder, name);
  return typeof member === 'string' ? member : '';
}

export function reasonText(reason: unknown): string {
  return textOf(reason, 'message') || String(reason);
}
