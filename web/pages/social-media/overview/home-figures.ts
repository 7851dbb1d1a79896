/*
 * Gathers the figures for the module's phone home screen from the account stats, the inbox and the
 * posts. Nothing is awaited: a figure whose source has no data yet stays undefined.
 */
import { Inbox } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { statsAtOnce } from '../analytics/account-stats.ts';
import { engagementOf } from '../analytics/analytics-rules.ts';
import { inbox, unreadCount } from '../inbox/inbox-store.ts';
import { pendingEntries } from '../posts/post-rules.ts';
import { posts } from '../social-data.ts';

export function figures(): HomeFigures {
  const stats = dataOf(statsAtOnce());
  // An empty list is truthy, so loaded data with no entries shows 0, while data that is still
  // absent gives no value.
  const written = posts().data;
  return {
    headline: {
      label: lang('Followers', 'Wafuasi'),
      value: stats && formatNumber(sumBy(stats, ({ followers }) => followers)),
    },
    pill: {
      label: lang('unread', 'hazijasomwa'),
      value: inbox().data && formatNumber(unreadCount.value),
      icon: Inbox,
      tone: 'info',
    },
    ticker: [
      { label: lang('Engagements', 'Miitikio'), value: stats && formatNumber(sumBy(stats, engagementOf)) },
      { label: lang('Scheduled', 'Yaliyopangwa'), value: written && formatNumber(pendingEntries(written).length) },
    ],
  };
}
