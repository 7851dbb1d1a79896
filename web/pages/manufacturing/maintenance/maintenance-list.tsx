/*
 * Lists the machine breakdowns with their state, and below them the repairs. No record stores
 * whether a breakdown is open: that is worked out from both types of record together. A repair
 * recorded from a breakdown's row takes over its equipment and issue, which are the details that
 * `openBreakdowns` matches on, so the row then turns to Fixed.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { ActionList } from '../corrections/correctable-list.tsx';
import { flowAction } from '../forms/open-flow.ts';
import { detailColumn, figureColumn, newestFirst, recordDateColumn } from '../history/detail-columns.ts';
import { openBreakdowns, severities } from './tickets.ts';

/**
 * Both are held at module level, so the join below and each drawing of the screen work on the same
 * two resources.
 */
const [breakdowns, fixes] = [actionsOf('log-breakdown'), actionsOf('machine-fixed')];
const repairs = newestFirst('machine-fixed');
/**
 * Only the displayed list is reversed. `openBreakdowns` gets the original order, because its
 * fallback is the first breakdown in the list, which has to be the oldest. `toReversed` copies the
 * list and leaves the shared one as it was.
 */
const tickets = joined([breakdowns, fixes], () => ({
  all: breakdowns.data?.toReversed() ?? [],
  open: openBreakdowns(breakdowns.data ?? [], fixes.data ?? []),
}));
/**
 * The rows stay the very objects that went into the `open` set. The set finds a ticket by
 * identity, so copying the records here would make each one look fixed.
 */
const ticketRows = partOf(tickets, ({ all }) => all);

export function View() {
  useFresh(tickets);
  // Undefined while the join has no data. The rows come from that same join, so the status column
  // and the row action are worked out from the set that belongs to them.
  const open = tickets.data?.open;
  return (
    <Screen
      title={lang('Maintenance', 'Matengenezo')}
      mainAction={flowAction('log-breakdown', lang('Log breakdown', 'Rekodi hitilafu'))}
    >
      <ActionList
        heading={lang('Breakdowns', 'Hitilafu')}
        source={ticketRows}
        empty={lang('No breakdowns logged.', 'Hakuna hitilafu zilizorekodiwa.')}
        columns={[
          detailColumn('Equipment', 'Mashine', { strong: true }),
          detailColumn('Issue', 'Tatizo'),
          textColumn(lang('Severity', 'Ukubwa'), ({ details }) => severities.label(detailText(details, 'Severity'))),
          recordDateColumn(),
          badgeColumn(WORDS.status(), (ticket) =>
            open?.has(ticket)
              ? { label: lang('Open', 'Wazi'), tone: 'danger' }
              : { label: lang('Fixed', 'Imerekebishwa'), tone: 'success' },
          ),
        ]}
        rowActions={(ticket) => [
          open?.has(ticket) &&
            flowAction('machine-fixed', lang('Mark fixed', 'Weka kuwa imerekebishwa'), {
              Equipment: detailText(ticket.details, 'Equipment'),
              Issue: detailText(ticket.details, 'Issue'),
            }),
        ]}
      />
      <ActionList
        heading={lang('Repairs', 'Matengenezo ya mashine')}
        source={repairs}
        empty={lang('No repairs recorded.', 'Hakuna matengenezo yaliyorekodiwa.')}
        columns={[
          detailColumn('Equipment', 'Mashine', { strong: true }),
          detailColumn('Work done', 'Kazi iliyofanyika'),
          detailColumn('Technician', 'Fundi'),
          figureColumn('Downtime hours', 'Saa za kusimama'),
          recordDateColumn(),
        ]}
      />
    </Screen>
  );
}
