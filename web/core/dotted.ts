/** The parts that hold something, on one line. */
export function dotted(...parts: (string | number | false | null | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
