/*
 * Draws the settings card for alerts on this device: a status badge, a switch and, where the
 * permission stands in the way, a notice. The badge and the body read the same mute and permission
 * state, so they change together.
 */
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { alertsDenied, alertsTitle, EnableAlertsButton, WindowsCoach } from '../alerts/alert-banners.tsx';
import { isMuted, permission, setMuted } from '../alerts/alert-settings.ts';

function Status() {
  // Muting is tested before the permission, so a muted device shows Muted even where notifications
  // are blocked.
  if (isMuted.value) return <Badge>{lang('Muted', 'Zimenyamazishwa')}</Badge>;
  if (permission.value === 'denied') return <Badge tone="warning">{lang('Blocked', 'Zimezuiwa')}</Badge>;
  return <Badge tone="success">{lang('On', 'Zimewashwa')}</Badge>;
}

export function AlertsCard() {
  // Undefined while muted, so that neither permission notice below appears for alerts that are
  // switched off anyway.
  const wanted = isMuted.value ? undefined : permission.value;
  return (
    <Card title={alertsTitle()} actions={<Status />}>
      <SwitchField
        label={lang('Alert me on this device', 'Niarifu kwenye kifaa hiki')}
        hint={lang(
          'A sound and a notification for every connected mailbox.',
          'Sauti na arifa kwa kila sanduku lililounganishwa.',
        )}
        value={!isMuted.value}
        onChange={(isOn) => setMuted(!isOn)}
      />
      {wanted === 'denied' && <Notice tone="warning">{alertsDenied()}</Notice>}
      {wanted === 'default' && (
        <Notice actions={<EnableAlertsButton />}>
          {lang('Notifications need your permission.', 'Arifa zinahitaji ruhusa yako.')}
        </Notice>
      )}
      <WindowsCoach />
    </Card>
  );
}
