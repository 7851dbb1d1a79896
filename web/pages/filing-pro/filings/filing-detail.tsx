/*
 * Shows one filing in a drawer, with its facts, its tasks and the buttons for its actions. The
 * drawer is opened with an id and finds the filing in the shared filings resource while rendering,
 * so it holds no copy of its own. Tasks come from a second resource and load independently of the
 * filing. Deleting the filing from the footer closes the drawer through the close function that
 * openDialog supplies.
 */
import { type Filing, filingIdOf } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { TaskItems } from '../tasks/task-items.tsx';
import { FILING_WORDS } from '../words.ts';
import { filingActions } from './filing-actions.ts';
import { filingName, filings, filingStatuses, filingTasks } from './filing-data.ts';

/**
 * The filing date, who filed it and the reference appear only once filedOn is set; the description
 * appears only when there is one. An amount of 0 is still formatted, because the test is for a
 * number and not for a truthy value; null gives undefined. The due date is cut to its first ten
 * characters, so '2025-03-31T00:00:00Z' is formatted as '2025-03-31'.
 */
function FilingFacts({ filing }: { filing: Filing }) {
  const { tone, label } = filingStatuses.look(filing.status);
  return (
    <Facts
      facts={[
        { label: WORDS.status(), value: <Badge tone={tone}>{label}</Badge> },
        { label: FILING_WORDS.authority(), value: filing.filingSystem },
        { label: WORDS.period(), value: filing.period },
        { label: FILING_WORDS.dueDate(), value: formatCalendarDate(filing.dueDate?.slice(0, 10)) },
        { label: WORDS.amount(), value: typeof filing.amount === 'number' ? formatMoney(filing.amount) : undefined },
        filing.filedOn && { label: FILING_WORDS.filedOn(), value: formatCalendarDate(filing.filedOn) },
        filing.filedOn && { label: FILING_WORDS.filedBy(), value: filing.filedByName },
        filing.filedOn && { label: WORDS.reference(), value: filing.reference },
        filing.description && { label: WORDS.description(), value: filing.description, wide: true },
      ]}
    />
  );
}

/**
 * The id is enough for the tasks to be filtered even before the filing itself is found, which is
 * why the two parts have separate Loaded wrappers.
 */
function FilingDetail({ filingId, close }: { filingId: string; close: () => void }) {
  // Looking the row up at each render means a render after a status change shows the new status
  // and the matching actions. The result is undefined until the list has loaded, or when the row
  // is no longer in it; then the title is the general word, and the facts and footer are left out.
  const filing = filings.data?.find((row) => filingIdOf(row) === filingId);
  return (
    <Drawer
      id="fpFilingDetailOverlay"
      title={filing ? filingName(filing) : FILING_WORDS.filing()}
      footer={
        filing && <ActionButtons size="medium" inline={2} actions={filingActions(filing, { onDeleted: close })} />
      }
    >
      <Stack>
        <Loaded resource={filings}>{() => filing && <FilingFacts filing={filing} />}</Loaded>
        <Card title={FILING_WORDS.tasks()}>
          <Loaded resource={filingTasks}>
            {(tasks) => (
              <TaskItems
                tasks={tasks.filter((task) => task.filingId === filingId)}
                empty={lang('No tasks for this filing', 'Uwasilishaji huu hauna kazi')}
              />
            )}
          </Loaded>
        </Card>
      </Stack>
    </Drawer>
  );
}

/**
 * Callers pass the result of filingIdOf, the same function the lookup compares with.
 */
export const openFilingDetail = (filingId: string) =>
  openDialog((close) => <FilingDetail filingId={filingId} close={close} />);
