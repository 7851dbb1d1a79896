import { useSignal } from '@preact/signals';
import { usePolling } from '#core/time/polling.ts';
import { Sparkline } from '#ui/charts/sparkline.tsx';

const POINTS = 24;
const POINT_EVERY_MS = 600;
const SWING = 0.015;

/** A gentle motion around the real spend. It tells that ads are running, and is no figure of its own. */
export function LiveSpend({ spend }: { spend: number }) {
  const tick = useSignal(0);
  usePolling(
    () => void (tick.value += 1),
    matchMedia('(prefers-reduced-motion: reduce)').matches ? false : POINT_EVERY_MS,
  );
  const series = Array.from(
    { length: POINTS },
    (_, index) => spend * (1 + SWING * Math.sin(((tick.value + index) * POINT_EVERY_MS) / 700)),
  );
  return <Sparkline series={series} />;
}
