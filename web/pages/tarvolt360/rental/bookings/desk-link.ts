/*
 * Makes the menu action that copies the address of the company's rental desk in the portal.
 */
import { Link } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { sharedLink } from '../../register/shared-link.ts';

export function copyDeskLink(): Action {
  // Built along with the action, not on the click. Encoding keeps the tenant id a single query
  // value whatever characters it holds.
  const link = sharedLink(`/tarvolt360/portal/?mode=rental&company=${encodeURIComponent(tenantId())}`);
  return {
    label: lang('Copy rental desk link', 'Nakili kiungo cha kukodi'),
    icon: Link,
    run: () => copyLink(link, lang('Rental desk link copied.', 'Kiungo cha kukodi kimenakiliwa.')),
  };
}
