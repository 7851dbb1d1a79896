export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

export const textIn = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';

export const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The JSON object inside a reply, whatever prose or fence stands around it. */
export function jsonIn(reply = ''): Record<string, unknown> | undefined {
  try {
    const parsed: unknown = JSON.parse(reply.slice(reply.indexOf('{'), reply.lastIndexOf('}') + 1));
    return isRecord(parsed) ? parsed : undefined;
  } catch {
    return undefined;
  }
}
