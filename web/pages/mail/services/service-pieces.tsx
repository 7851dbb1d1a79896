import { ServerOff } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { homeState } from '../accounts/mailboxes.ts';
import { loadRoleHome } from './hosting.ts';

/** The warnings are tested first, since "unpaid" holds "paid". */
export function StatusBadge({ status }: { status: string | undefined }) {
  if (!status) return null;
  const { label } = statusLook(status);
  if (/unpaid|pending|due|suspend|cancel|terminat/i.test(status)) return <Badge tone="warning">{label}</Badge>;
  return <Badge tone={/active|paid|live|complete/i.test(status) ? 'success' : 'neutral'}>{label}</Badge>;
}

/** Keeps services that failed to load from being shown as none. */
export function WhenHomeLoaded({ children }: { children: ComponentChildren }) {
  if (homeState.value === 'ready') return <>{children}</>;
  if (homeState.value === 'loading') return <Skeleton lines={6} />;
  const retry = <Button onClick={loadRoleHome}>{WORDS.retry()}</Button>;
  return (
    <EmptyState
      icon={ServerOff}
      title={lang('Your services could not be loaded', 'Huduma zako zimeshindwa kupakiwa')}
      action={retry}
    />
  );
}

export const controlPanelLabel = () => lang('Control panel', 'Paneli ya udhibiti');
