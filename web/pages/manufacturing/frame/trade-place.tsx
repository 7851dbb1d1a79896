import { tradePlace } from './records-place.ts';

/** Below a screen's title, also on a phone, which leaves out a plain text there. */
export function belowTitle() {
  const place = tradePlace();
  return place && <span>{place}</span>;
}
