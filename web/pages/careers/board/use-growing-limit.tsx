import { useEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';

const BATCH = 6;

function MoreButton({ onMore }: { onMore: () => void }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const observer = new IntersectionObserver((entries) => entries.at(-1)?.isIntersecting && onMore(), {
      rootMargin: '400px',
    });
    if (box.current) observer.observe(box.current);
    return () => observer.disconnect();
  }, [onMore]);
  return (
    <div ref={box} class="board-more">
      <Button onClick={onMore}>{lang('Show more', 'Onyesha zaidi')}</Button>
    </div>
  );
}

/** How many of a long list to draw: a screenful, and more as its end nears. A new list starts again. */
export function useGrowingLimit(list: readonly unknown[]) {
  const [grown, setGrown] = useState({ list, limit: BATCH });
  const limit = grown.list === list ? grown.limit : BATCH;
  const more = limit < list.length && <MoreButton onMore={() => setGrown({ list, limit: limit + BATCH })} />;
  return { limit, more };
}
