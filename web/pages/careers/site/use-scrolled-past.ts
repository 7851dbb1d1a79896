/*
 * Tells a component whether the window is scrolled beyond a distance, which is measured afresh at
 * each scroll.
 */
import { useEffect, useState } from 'preact/hooks';

export function useScrolledPast(distance: () => number): boolean {
  const [isPast, setPast] = useState(false);
  // The first render's `distance` is kept for good, so it must read live values itself.
  useEffect(() => {
    const check = () => setPast(scrollY > distance());
    check();
    addEventListener('scroll', check, { passive: true });
    return () => removeEventListener('scroll', check);
  }, []);
  return isPast;
}
