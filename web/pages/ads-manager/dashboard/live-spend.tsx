import { useSignal } from '@preact/signals';
import { usePolling } from '#core/polling.ts';
import { Sparkline } from '#ui/charts/sparkline.tsx';

const POINTS = 40;
const POINT_EVERY_MS = 600;
const SWING = 0.015;

/** A gentle motion around the real spend. It tells that ads are running, and is no figure of its own. */
export function LiveSpend({ spend }: { spend: number }) {
  const tick = useSignal(0);
  usePolling(
    () => void (tick.value += 1),
    matchMedia('(prefers-reduced-motion: reduce)').matches ? false : POINT_EVERY_MS,
  );
  const series = Array.from({ length: POINTS }, (_, index) => {
    const moment = tick.value + index - POINTS + 2;
    const settled = 1 - 0.1 * 0.5 ** Math.max(0, moment);
    return spend * (settled + (moment > 0 ? SWING * Math.sin((moment * POINT_EVERY_MS) / 700) : 0));
  });
  return <Sparkline series={series} />;
}
