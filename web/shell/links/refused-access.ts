import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { dropFromAddress } from './deep-link.ts';

export const notGranted = () => lang('Access was not granted.', 'Ruhusa haikutolewa.');

/** An outside service sends back whoever refused it there, and otherwise the page would say nothing of it. */
export function tellRefusedAccess(): void {
  toast(notGranted(), 'error');
  dropFromAddress('error');
}
