/*
 * Shows the rows behind one unit's total in a dialog and lets the unit be renamed from there. The
 * dialog keeps no copy of the figures: it looks its unit up by key in fresh statistics on render.
 * A rename goes to the server first, then into the farm's own lists, and last into the signal that
 * tells the open dialog which key to look up. That order matters, since the new key finds nothing
 * until the lists carry the new name.
 */
import { signal } from '@preact/signals';
import { Pencil } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { Entity, FlowRow } from '#contract/farming/manage/activity-flow.ts';
import { unitStatistics } from '#contract/farming/manage/unit-quantities.ts';
import { unitKey, withUnitRenamed } from '#contract/farming/manage/unit-rename.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { weeklySettlements } from '../../labour/labour-data.ts';
import { postingStatuses } from '../../labour/labour-terms.ts';
import { kept } from '../../oversight/rights.ts';
import { paymentMethods } from '../../scheme/scheme-terms.ts';
import { manageData } from '../../store/farm-requests.ts';
import { changeFarm, farmBlob } from '../../store/farm-store.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { practiceText } from '../practice-text.ts';
import { FARM_WORDS, paymentStates, placeLabel } from '../terms.ts';
import { recentQuantities } from './unit-cards.tsx';

/** The server's records first: when it refuses, nothing is renamed here. Answers the new name. */
async function renameUnit(fromUnit: string): Promise<string | undefined> {
  const renamed = await askAndSend({
    question: lang(`Rename unit "${fromUnit}" to:`, `Badilisha kipimo "${fromUnit}" kiwe:`),
    value: fromUnit,
    // A text blocks the answer and is shown as the reason, while false lets it through. An empty
    // name is caught first, then one that equals the old name exactly.
    check(toUnit) {
      if (!toUnit) return lang('Unit name is required.', 'Jina la kipimo linahitajika.');
      return toUnit === fromUnit && lang('Unit name unchanged.', 'Jina la kipimo halijabadilika.');
    },
    request: (toUnit) => manageData.call('POST /contract-farming/units/rename', { body: { fromUnit, toUnit } }),
    success: lang('Unit renamed.', 'Kipimo kimebadilishwa jina.'),
    failure: {
      opening: lang('Unit rename failed: ', 'Imeshindwa kubadilisha jina la kipimo: '),
      unreachable: lang('Unit rename failed. Please retry.', 'Imeshindwa kubadilisha jina la kipimo. Jaribu tena.'),
    },
  });
  // Nothing came back, so the farm's lists stay untouched and the dialog keeps its unit.
  if (!renamed) return undefined;
  // The blob is read after the server has answered, so changes made while the question was open
  // are included. When no lists come back, there is nothing to store and changeFarm is not called.
  const lists = withUnitRenamed(farmBlob(), fromUnit, renamed.answer);
  if (lists) changeFarm(() => lists);
  return renamed.answer;
}

/**
 * A row without a work-log entry goes by its own paid flag: unpaid gives the unpaid label, paid
 * gives the paid label plus the payment method if the activity names one. A row with an entry goes
 * by its weekly settlement instead, and the flag counts there only when no settlement is found.
 */
function paymentText({ entry, activity, isPaid }: FlowRow): string {
  if (!entry && !isPaid) return paymentStates.label('unpaid');
  if (!entry) return dotted(paymentStates.label('paid'), activity?.paidBy && paymentMethods.label(activity.paidBy));
  // The settlements may not be loaded, or may lack this one. Both cases fall through to the plain
  // wording at the end, so the column still has a text.
  const settlement = weeklySettlements.data?.find(({ settlementId }) => settlementId === entry.settlementId);
  if (settlement)
    return dotted(
      settlement.settlementNumber || lang('Settlement', 'Malipo'),
      settlement.status && postingStatuses.label(settlement.status),
    );
  return isPaid ? lang('Settled', 'Imelipwa') : lang('Pending settlement', 'Inasubiri malipo');
}

function UnitDetail({ unit, scope, onRenamed }: { unit: string; scope?: Entity; onRenamed: (unit: string) => void }) {
  // Rows are matched on the key, not on the label. If no statistic has this key, the dialog still
  // opens, with the key as its label, a total of 0 and an empty list.
  const statistic = unitStatistics(farmIndex(), today(), scope).find((found) => found.unit === unit);
  const label = statistic?.label ?? unit;

  async function rename() {
    // The rename works with the label that people read, but the dialog finds its statistic by key,
    // so the new name goes through unitKey before it is handed on.
    const renamed = await renameUnit(label);
    if (renamed) onRenamed(unitKey(renamed));
  }

  return (
    <Dialog
      title={`${formatQuantity(statistic?.total ?? 0)} ${label}`}
      description={statistic && recentQuantities(statistic)}
      size="wide"
      actions={kept(
        <Button size="small" icon={Pencil} onClick={rename}>
          {lang('Rename unit', 'Badilisha jina')}
        </Button>,
      )}
    >
      <RecordList<FlowRow>
        source={statistic?.rows ?? []}
        rowKey={(row) => row.key}
        columns={[
          textColumn(FARM_WORDS.activity(), (row) => practiceText(row.title), {
            strong: true,
            detail: (row) => row.who || lang('Unassigned', 'Haijapangiwa mtu'),
          }),
          textColumn(FARM_WORDS.place(), (row) => placeLabel(row.place), { phone: 'wide' }),
          dateColumn(WORDS.date(), (row) => row.date),
          numberColumn(WORDS.quantity(), (row) => row.quantity, { total: true, format: formatQuantity }),
          amountColumn(FARM_WORDS.cost(), (row) => row.cost, { total: true }),
          textColumn(FARM_WORDS.payment(), paymentText),
        ]}
      />
    </Dialog>
  );
}

export function openUnitDetail(unit: string, scope?: Entity): void {
  // The key lives in a signal outside the component, so setting it after a rename makes the open
  // dialog show the renamed unit without being closed and opened again.
  const shown = signal(unit);
  const Shown = () => <UnitDetail unit={shown.value} scope={scope} onRenamed={(next) => (shown.value = next)} />;
  void openDialog(() => <Shown />);
}
