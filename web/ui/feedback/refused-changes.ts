import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { toast } from './toast.tsx';

const READING_MS = 20_000;

/** For a `BlobSync`: what was changed here is on this device only. */
export function reportRefusedChanges(refusal: Failure): void {
  const text = lang(
    'Your latest changes could not be saved for the company. They stay on this device.',
    'Mabadiliko yako ya karibuni hayakuhifadhiwa kwa kampuni. Yamebaki kwenye kifaa hiki.',
  );
  toast(`${text} ${failureText(refusal)}`, 'warning', { duration: READING_MS });
}
