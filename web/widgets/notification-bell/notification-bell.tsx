/*
 * Shows the bell with its count and opens the panel beside it. Opening asks for fresh activity and
 * loads the panel's code; closing marks the activity as seen, which brings the count down. The
 * bell button and the panel both close through the same function, so the mark is made either way.
 */
import { Bell } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { activity, markActivitySeen, unseenCount } from './notification-feed.ts';
import type { NotificationPanel } from './notification-panel.tsx';
import './notification-bell.css';

/** The top bar's bell: a count of what is new, and the panel of announcements and recent activity. */
export function NotificationBell() {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [Panel, setPanel] = useState<typeof NotificationPanel>();
  const count = unseenCount();

  async function open() {
    setOpen(true);
    activity.invalidate();
    const panel = await import('./notification-panel.tsx');
    // Wrapped in a function, because a state setter calls any function it is given and would run
    // the component as an updater.
    setPanel(() => panel.NotificationPanel);
  }

  // Marking waits for the close, so that records loaded while the panel was open are covered too.
  // Focus then goes back to the bell.
  function close() {
    setOpen(false);
    markActivitySeen();
    anchor.current?.querySelector('button')?.focus();
  }

  return (
    <span ref={anchor} class="notification-bell">
      <IconButton
        class="icon-btn"
        icon={Bell}
        label={lang('Notifications', 'Arifa')}
        aria-expanded={isOpen}
        onClick={isOpen ? close : open}
      />
      {count > 0 && (
        <span
          id="vexla-notif-badge"
          role="status"
          data-count={count}
          aria-label={lang(`${count} new`, `${count} mpya`)}
        >
          {count > 9 ? '9+' : count}
        </span>
      )}
      {isOpen && Panel && (
        <Popover anchor={anchor} align="end" onClose={close}>
          <Panel onClose={close} />
        </Popover>
      )}
    </span>
  );
}
