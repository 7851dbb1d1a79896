/** Drawn, not styled: a sheet for it would be one more file that the first view waits for. */
export function GroupDot({ color = 'var(--neutral)' }: { color?: string | undefined }) {
  return (
    <svg width="10" height="10" aria-hidden="true">
      <circle cx="5" cy="5" r="5" fill={color} />
    </svg>
  );
}
