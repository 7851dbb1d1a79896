/** Replaces what no file system accepts: `Invoice 12/2026` becomes `Invoice 12-2026`. */
export function cleanFileName(name: string): string {
  return name.replaceAll(/[\\/:*?"<>|]/g, '-');
}

/** What follows the last dot, or nothing when the name has none. */
export function fileExtension(name: string): string {
  return name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : '';
}
