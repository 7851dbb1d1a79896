import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';

/** Draws its children, and so starts their reads, only once the user has scrolled close to them. */
export function WhenNear({ children }: { children: ComponentChildren }) {
  const marker = useRef<HTMLDivElement>(null);
  const [isNear, setNear] = useState(false);

  useEffect(() => {
    if (!marker.current) return undefined;
    const watch = new IntersectionObserver(
      (entries) => entries.some((entry) => entry.isIntersecting) && setNear(true),
      { rootMargin: '300px' },
    );
    watch.observe(marker.current);
    return () => watch.disconnect();
  }, [isNear]);

  return isNear ? <>{children}</> : <div ref={marker} />;
}
