const palette = ['#0f766e', '#2563eb', '#7c3aed', '#be185d', '#c2410c', '#15803d', '#0e7490', '#4f46e5', '#a16207'];

/** A section's own colour, else one chosen by its id, so that a rail looks the same on every visit. */
export function sectionAccent({ id, accent }: { id: string; accent?: string | undefined }): string {
  if (accent && /^#[\da-f]{3,8}$/i.test(accent)) return accent;
  let hash = 0;
  for (let index = 0; index < id.length; index++) hash = (hash * 31 + id.charCodeAt(index)) | 0;
  return palette[Math.abs(hash) % palette.length] ?? '#0d9488';
}
