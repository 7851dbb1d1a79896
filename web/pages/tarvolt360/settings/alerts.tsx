/*
 * Shows the alerts category of the settings: recent reminders, and how many links exist to other
 * modules. The two cards load from separate resources, so one can appear while the other is still
 * loading or has failed. Reminders are drawn by ReminderItem; links are counted per module and
 * then listed for the current mode.
 */
import { MODE_API } from '#contract/fleet/record-types.ts';
import type { Reminder } from '#contract/fleet/register-requests.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { LinkTable } from '../drawer/record-tabs.tsx';
import { currentMode } from '../frame/modes.ts';
import { label, reminderBody, reminderTitle } from '../register/display.ts';
import { fleetData, moduleLinks } from '../register/records.ts';

/**
 * Each inner list becomes one line whose count covers all its modules. A list with more than one
 * module gets the fixed CRM and Bulk SMS label, so a second combined list would need a label of
 * its own.
 */
const LINKED_MODULES = [
  ['accounting'],
  ['tra_vfd'],
  ['crm', 'messaging'],
  ['teamwork'],
  ['filing_pro'],
  ['inventory'],
  ['procurement'],
];

function ReminderItem(reminder: Reminder) {
  // A reminder without a channel is shown as in_app, and a missing title or body becomes empty so
  // that the test below does not read the word "undefined".
  const { title = '', body = '', channel = 'in_app' } = reminder;
  // The stored text decides the badge colour, in either letter case. "Permit expired" is marked as
  // danger, while "Permit expires soon" stays neutral because only the three listed words count.
  const isGrave = /expired|overdue|failed/i.test(`${title} ${body}`);
  return (
    <Item
      title={reminderTitle(reminder)}
      detail={reminderBody(reminder)}
      trailing={<Badge tone={isGrave ? 'danger' : 'neutral'}>{label(channel)}</Badge>}
    />
  );
}

/**
 * The module counts take in links from all modes, whereas the table under them keeps to the
 * current mode and its first 12 links. The two can therefore differ without either being wrong.
 */
export function Alerts() {
  const reminders = fleetData.useList('GET /tarvolt360/notifications', 'notifications?');
  return (
    <>
      <Card title={lang('Reminders & alerts', 'Vikumbusho na tahadhari')}>
        <Loaded resource={reminders}>
          {(rows) => (
            <ShortList
              most={20}
              empty={lang(
                'No operational reminders yet. PM-due and document-expiry alerts appear here automatically.',
                'Bado hakuna vikumbusho. Tahadhari za huduma na hati zinazoisha huonekana hapa zenyewe.',
              )}
            >
              {rows.map((reminder) => (
                <ReminderItem {...reminder} />
              ))}
            </ShortList>
          )}
        </Loaded>
      </Card>
      <Card title={lang('Linked modules', 'Moduli zilizounganishwa')}>
        <Loaded resource={moduleLinks}>
          {(links) => (
            <>
              <Facts
                facts={LINKED_MODULES.map((modules) => ({
                  label: modules.length > 1 ? lang('CRM + Bulk SMS', 'CRM + SMS kwa Wingi') : label(modules[0]),
                  value: String(links.filter(({ targetModule }) => modules.includes(targetModule)).length),
                }))}
              />
              <LinkTable
                links={links.filter(({ mode }) => mode === MODE_API[currentMode().id]).slice(0, 12)}
                empty={lang('No records yet.', 'Bado hakuna rekodi.')}
              />
            </>
          )}
        </Loaded>
      </Card>
    </>
  );
}
