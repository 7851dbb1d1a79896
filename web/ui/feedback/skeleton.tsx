import { WORDS } from '../common-words.ts';
import './skeleton.css';

/** Grey lines that stand in for content on its way. */
export function Skeleton({ lines = 4, label }: { lines?: number; label?: string }) {
  return (
    <div class="skeleton" role="status" aria-busy="true">
      <span class="visually-hidden">{label ?? WORDS.loading()}</span>
      {Array.from({ length: lines }, () => (
        <span class="skeleton-line" />
      ))}
    </div>
  );
}
