import { useState } from 'preact/hooks';

let issued = 0;

/** An element id. Preact's `useId` starts again in every render root, and each dialog is a root of its own. */
export function useUniqueId(): string {
  const [id] = useState(() => `vx-${(issued += 1)}`);
  return id;
}
