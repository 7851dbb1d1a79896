/** An address pasted from a chat often brings zero-width and direction marks with it, which no server will match. */
export function scrubInvisible(text: string): string {
  return text
    .replaceAll(/[\p{Cf}\p{Cc}]/gu, '')
    .replaceAll(/\s/g, ' ')
    .trim();
}
