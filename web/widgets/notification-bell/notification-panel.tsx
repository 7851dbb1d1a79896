/*
 * Draws the bell's panel: announcements first, then recent activity. Both come from the shared
 * feed rather than from props, and the caller only supplies the way to close. Drawing the
 * announcements marks them as read, while activity is left for the bell to mark on closing.
 */
import {
  Banknote,
  ClipboardList,
  FileText,
  KeyRound,
  type LucideIcon,
  Pencil,
  Plus,
  Send,
  Trash2,
  X,
} from 'lucide-preact';
import { createElement } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import type { ActivityRecord, Announcement } from '#contract/notifications/activity.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { activityText, activityTime, timeAgo } from './activity-rules.ts';
import { activity, announcements, markAnnouncementsRead, unreadAnnouncementIds } from './notification-feed.ts';

/**
 * A level not listed here is drawn in the info tone.
 */
const LEVEL_TONES: Record<string, Tone> = { success: 'success', warning: 'warning', critical: 'danger' };

/** The first hit wins, so "address updated" counts as an addition. */
const ICONS: [RegExp, LucideIcon][] = [
  [/create|add/i, Plus],
  [/update|edit/i, Pencil],
  [/delete|remove/i, Trash2],
  [/login|auth/i, KeyRound],
  [/pay/i, Banknote],
  [/invoice/i, FileText],
  [/send|sms|email/i, Send],
];

/**
 * Order matters where an action fits several patterns: "invoice_payment" gets the banknote,
 * because "pay" is tried before "invoice". An action that fits none, or is missing, gets the
 * clipboard.
 */
function auditIcon(action = ''): LucideIcon {
  return ICONS.find(([fragment]) => fragment.test(action))?.[1] ?? ClipboardList;
}

function Announcements({ items }: { items: Announcement[] }) {
  // They stay marked as new for this one look.
  const [unread] = useState(unreadAnnouncementIds);
  // Effects run after the first draw, when the state above has already taken the unread ids.
  // Marking them any earlier would leave nothing to highlight. A new `items` array marks again.
  useEffect(markAnnouncementsRead, [items]);
  return (
    <section id="vexla-announce-section">
      <h3>{lang('★ Announcements', '★ Matangazo')}</h3>
      {items.map((item) => (
        <div class={classNames('notification', unread.includes(item.notificationId) && 'is-unread')}>
          <span class="notification-mark is-dot" data-tone={LEVEL_TONES[item.level] ?? 'info'} />
          <div>
            <p class="notification-title">{item.title}</p>
            <p>{item.body}</p>
            <small>{timeAgo(item.createdAt ?? item.created_at)}</small>
          </div>
        </div>
      ))}
    </section>
  );
}

/**
 * An empty list shows one line in place of the whole section, heading included.
 */
function Activity({ records }: { records: ActivityRecord[] }) {
  if (records.length === 0)
    return <p class="notification muted">{lang('No new notifications', 'Hakuna arifa mpya')}</p>;
  return (
    <section>
      <h3>{lang('Recent activity', 'Shughuli za karibuni')}</h3>
      {records.map((record) => (
        <div class="notification">
          <span class="notification-mark" aria-hidden="true">
            {createElement(auditIcon(record.action), { size: 16 })}
          </span>
          <div>
            <p>{activityText(record)}</p>
            <small>{dotted(record.actorName, timeAgo(activityTime(record)))}</small>
          </div>
        </div>
      ))}
    </section>
  );
}

export function NotificationPanel({ onClose }: { onClose: () => void }) {
  const panel = useRef<HTMLDivElement>(null);
  // Moves focus into the dialog once, when it appears, without scrolling the page. The `tabIndex`
  // of -1 lets the element take focus from code while staying out of the tab order.
  useEffect(() => panel.current?.focus({ preventScroll: true }), []);
  const title = lang('Notifications', 'Arifa');
  // Announcements have no loading state here: until they arrive, their section is absent and
  // nothing is marked as read. Activity goes through `Loaded` instead.
  const announced = announcements.data ?? [];

  return (
    <div ref={panel} id="vexla-notif-panel" role="dialog" aria-label={title} tabIndex={-1}>
      <div class="notification-header">
        <h2>{title}</h2>
        <IconButton icon={X} size="small" label={WORDS.close()} onClick={onClose} />
      </div>
      <div class="notification-list" tabIndex={0}>
        {announced.length > 0 && <Announcements items={announced} />}
        <Loaded resource={activity}>{(records) => <Activity records={records} />}</Loaded>
      </div>
    </div>
  );
}
