/**
 * Words a byte count in steps of 1024.
 */
const KILOBYTE = 1024;
export const MEGABYTE = KILOBYTE * KILOBYTE;

/** 512 B, 38 KB, 2.4 MB */
export function formatFileSize(bytes: number): string {
  if (bytes <= KILOBYTE) return `${bytes} B`;
  if (bytes < MEGABYTE) return `${Math.round(bytes / KILOBYTE)} KB`;
  // `Number` drops a closing zero: "2 MB", not "2.0 MB".
  return `${Number((bytes / MEGABYTE).toFixed(1))} MB`;
}
