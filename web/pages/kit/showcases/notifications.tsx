/*
 * Waits for the session at module level, so the bell and the messaging wording editor cannot
 * render before `installSession` has finished.
 */
import { installSession } from '#core/session/install-session.ts';
import { Row } from '#ui/screen/layout.tsx';
import { NotificationBell } from '#widgets/notification-bell/notification-bell.tsx';
import { NotificationWording } from '#widgets/notification-wording/notification-wording.tsx';

await installSession();

export function Showcase() {
  return (
    <>
      <Row justify="end">
        <NotificationBell />
      </Row>
      <NotificationWording module="messaging" />
    </>
  );
}
