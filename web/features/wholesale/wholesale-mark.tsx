import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { isWholesaleCustomer } from './wholesale-book.ts';

/** Stands after a wholesale customer's name; nothing for the others. */
export function WholesaleMark({ customerId }: { customerId: string }) {
  return isWholesaleCustomer(customerId) ? <Badge tone="highlight">{lang('Wholesale', 'Jumla')}</Badge> : null;
}
