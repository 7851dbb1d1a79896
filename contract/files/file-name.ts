/** Replaces what no file system accepts: `Invoice 12/2026` becomes `Invoice 12-2026`. */
export function cleanFileName(name: string): string {
  return name.replaceAll(/[\\/:*?"<>|]/g, '-');
}

/** What follows the last dot, or nothing when the name has none. */
export function fileExtension(name: string): string {
  return name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : '';
}

/** For a name that a stranger chose: it keeps no folder, and nothing that hides its true ending. */
export function safeFileName(name: string, fallback: string): string {
  const lastPart = (name.split(/[\\/]/).at(-1) ?? '').replaceAll(/[\p{Cc}\p{Cf}]/gu, '');
  return cleanFileName(lastPart.slice(-180)).replaceAll(/^[\s.]+|[\s.]+$/g, '') || fallback;
}
