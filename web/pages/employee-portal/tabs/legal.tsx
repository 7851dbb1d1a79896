/*
 * Shows an employee's own legal work as headed lists of cases, tasks, hearings, appointments and
 * field log entries. One answer from the server passes through groupsOf, which turns these
 * different records into items of one shape and drops the empty groups, so a single component can
 * draw them. The same function answers hasLegalWork, which the portal uses to decide whether to
 * offer this tab, so the tab and its content follow one rule.
 */
import type { LegalWork } from '#contract/attorneys/own-work-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { ModuleLink } from '#features/hr/self-service/module-link.tsx';
import { selfService } from '#features/hr/self-service/portal-data.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The field log is cut to this many entries. With 12 received, the first 8 show, in the order the
 * server sent them.
 */
const FIELD_LOG_SHOWN = 8;

/**
 * One vocabulary serves all the groups, since Group doesn't know which kind of record an item came
 * from. The third entry is the badge's tone and may be left out, as for 'closed'.
 */
const statuses = vocabulary({
  intake: ['Being opened', 'Inafunguliwa'],
  conflict_review: ['Under review', 'Inakaguliwa'],
  open: ['Active', 'Inaendelea', 'success'],
  on_hold: ['On hold', 'Imesitishwa', 'warning'],
  closed: ['Closed', 'Imefungwa'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
  held: ['Held', 'Imefanyika'],
  adjourned: ['Adjourned', 'Imeahirishwa', 'warning'],
  completed: ['Completed', 'Imekamilika', 'success'],
  no_show: ['No show', 'Hakufika', 'danger'],
});

/**
 * An item without a status, such as a field log entry, is drawn without a badge.
 */
interface WorkGroup {
  heading: string;
  /** Production sends `null` for an empty list. */
  items: { title: string | undefined; detail: string; status?: string }[] | undefined;
}

/**
 * Falls back to the raw text when the formatter returns nothing for it, so an unusual value still
 * shows. A missing moment becomes an empty string.
 */
const timeOf = (moment = '') => formatDateTime(moment) || moment;

/**
 * Optional parts are left out together with their wording: a case numbered 'M-12' and titled
 * 'Lease' reads 'M-12 — Lease', but with no title just 'M-12', without a stray dash. Likewise,
 * 'Next hearing' and 'Due' are added only when there is a date. Tasks and appointments with no
 * title get a general word in its place.
 */
function groupsOf({ matters, tasks, hearings, appointments, fieldLog }: LegalWork): WorkGroup[] {
  const groups: WorkGroup[] = [
    {
      heading: lang('My cases', 'Mashauri yangu'),
      items: matters?.map(({ matterNo, title, clientName, role, nextHearingAt, status }) => ({
        title: [matterNo, title].filter(Boolean).join(' — '),
        detail: dotted(
          clientName,
          role === 'lead' ? lang('Lead advocate', 'Wakili kiongozi') : lang('Assigned', 'Amepangiwa'),
          nextHearingAt && lang('Next hearing ', 'Kikao kijacho ') + timeOf(nextHearingAt),
        ),
        status,
      })),
    },
    {
      heading: lang('My tasks', 'Kazi zangu'),
      items: tasks?.map(({ title, matterNo, clientName, dueDate, status }) => ({
        title: title || lang('Task', 'Kazi'),
        detail: dotted(matterNo, clientName, dueDate && lang('Due ', 'Hadi ') + formatCalendarDate(dueDate)),
        status,
      })),
    },
    {
      heading: lang('Upcoming hearings', 'Vikao vijavyo'),
      items: hearings?.map(({ scheduledAt, matterNo, matterTitle, venue, purpose, status }) => ({
        title: timeOf(scheduledAt),
        detail: dotted(matterNo, matterTitle, venue, purpose),
        status,
      })),
    },
    {
      heading: lang('My appointments', 'Miadi yangu'),
      items: appointments?.map(({ title, startsAt, clientName, matterNo, location, status }) => ({
        title: title || lang('Appointment', 'Miadi'),
        detail: dotted(timeOf(startsAt), clientName, matterNo, location),
        status,
      })),
    },
    {
      heading: lang('My recent field log', 'Kazi zangu za nje za karibuni'),
      items: fieldLog?.slice(0, FIELD_LOG_SHOWN).map(({ purpose, occurredAt, matterNo, clientName }) => ({
        title: purpose,
        detail: dotted(formatCalendarDate(occurredAt), matterNo, clientName),
      })),
    },
  ];
  // A missing, null or empty list gives a falsy length, so its heading disappears along with it.
  // The order of the remaining groups is kept.
  return groups.filter(({ items }) => items?.length);
}

/**
 * Counts groups after the filter, so an answer made up only of empty lists counts as no legal
 * work.
 */
export const hasLegalWork = (work: LegalWork) => groupsOf(work).length > 0;

/**
 * The filter in groupsOf doesn't narrow the type, so items is still optional here.
 */
function Group({ heading, items }: WorkGroup) {
  return (
    <>
      <h3>{heading}</h3>
      <ItemList label={heading}>
        {items?.map(({ title, detail, status }) => (
          <Item
            title={title}
            detail={detail}
            trailing={status && <Badge tone={statuses.look(status).tone}>{statuses.label(status)}</Badge>}
          />
        ))}
      </ItemList>
    </>
  );
}

/**
 * Takes no props, though the portal passes me to each panel: the request is for the signed-in or
 * viewed person's own work. Headings serve as keys because each group has a different one.
 */
export function Legal() {
  const none = (
    <EmptyState compact>{lang('No legal work assigned to you yet.', 'Bado hujapangiwa kazi za sheria.')}</EmptyState>
  );
  return (
    <Card
      title={lang('My legal work', 'Kazi zangu za sheria')}
      description={lang(
        'Cases, hearings, tasks and appointments you are on. Work on them in the Attorneys app.',
        'Mashauri, vikao vya mahakama, kazi na miadi yako. Vifanyie kazi kwenye programu ya Mawakili.',
      )}
      actions={<ModuleLink module="attorneys">{lang('Open Attorneys ↗', 'Fungua Mawakili ↗')}</ModuleLink>}
    >
      <Loaded resource={selfService.useResource('GET /attorneys/me/work')}>
        {(work) =>
          hasLegalWork(work) ? groupsOf(work).map((group) => <Group key={group.heading} {...group} />) : none
        }
      </Loaded>
    </Card>
  );
}
