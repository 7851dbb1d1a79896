/*
 * Draws two tables of the plan, bundles and card batches, where a click on a row opens its edit
 * dialog and a row menu can also delete it. Both get the workspace and the plan from the caller
 * and take their costs and percentages from the plan rules. Editing hands the row to a dialog that
 * is loaded on demand. Deleting goes through `changePlan`, whose change function works on the
 * stored lists it is given, not on those being shown, so a row is removed by its id.
 */
import { sumBy } from '#contract/money.ts';
import type { Bundle, CardBatch, Plan } from '#contract/solvane/plan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Progress } from '#ui/feedback/progress.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { InEvent } from '../frame/event-view.tsx';
import { agreedCostOf, batchCostOf, cardProgress, cardStatuses, cardTypes } from './plan-rules.ts';
import { changePlan, withoutRecord } from './save-plan.ts';

export type InPlan = InEvent & { plan: Plan };

/**
 * The dynamic import keeps the dialogs out of the code loaded with the lists. When `forDialog`
 * yields nothing, the optional call ends quietly and no dialog opens.
 */
const editBundle = async (bundle: Bundle) => (await forDialog(import('./plan-dialogs.tsx')))?.showBundle(bundle);
const editBatch = async (batch: CardBatch) => (await forDialog(import('./plan-dialogs.tsx')))?.showCardBatch(batch);

/**
 * The total of a bundle is its own agreed cost plus those of its activities: 200,000 with
 * activities at 50,000 and at no cost gives 250,000.
 */
export function BundleList({ workspace, plan }: InPlan) {
  // The link is kept on the activity's side, as `bundleId`, so the members are found by going
  // through the whole checklist.
  const activitiesOf = (bundle: Bundle) => plan.items.filter((activity) => activity.bundleId === bundle.id);
  const deleteBundle = ({ id }: Bundle) =>
    changePlan(
      workspace,
      ({ bundles }) => ({ bundles: withoutRecord(bundles, id) }),
      lang('Delete this bundle? Its activities stay.', 'Futa kifurushi hiki? Shughuli zake zinabaki.'),
    );
  return (
    <RecordList<Bundle>
      source={plan.bundles}
      rowKey={(bundle) => bundle.id}
      search={false}
      empty={lang(
        'A bundle puts several activities under one contact and one cost.',
        'Kifurushi huweka shughuli kadhaa chini ya mtu mmoja na gharama moja.',
      )}
      columns={[
        textColumn(WORDS.name(), (bundle) => bundle.title, {
          strong: true,
          detail: (bundle) =>
            lang(`${activitiesOf(bundle).length} activities`, `shughuli ${activitiesOf(bundle).length}`),
        }),
        textColumn(lang('Contact', 'Mawasiliano'), (bundle) => dotted(bundle.contactName, bundle.contactPhone), {
          phone: 'double',
        }),
        amountColumn(WORDS.total(), (bundle) => sumBy([bundle, ...activitiesOf(bundle)], agreedCostOf)),
      ]}
      onRowClick={editBundle}
      rowActions={(bundle) => [
        { label: WORDS.edit(), run: () => editBundle(bundle) },
        { label: WORDS.delete(), danger: true, run: () => deleteBundle(bundle) },
      ]}
    />
  );
}

/**
 * The label follows the stored status but the colour follows the counts: neutral at 0%, warning
 * between, success at 100%.
 */
function batchLook(batch: CardBatch) {
  const progress = cardProgress(batch);
  const unfinished = progress > 0 ? 'warning' : 'neutral';
  return { label: cardStatuses.label(batch.status), tone: progress === 100 ? 'success' : unfinished } as const;
}

function BatchProgress({ batch }: { batch: CardBatch }) {
  // Counts that were not entered read as 0, so a new batch shows 0/0.
  const handedOut = `${batch.distributedCount ?? 0}/${batch.quantity ?? 0} ${lang('distributed', 'zimesambazwa')}`;
  return <Progress label={handedOut} value={cardProgress(batch)} detail={`${cardProgress(batch)}%`} />;
}

export function CardBatchList({ workspace, plan }: InPlan) {
  const deleteBatch = ({ id }: CardBatch) =>
    changePlan(
      workspace,
      ({ cards }) => ({ cards: withoutRecord(cards, id) }),
      lang('Delete this batch?', 'Futa fungu hili?'),
    );
  return (
    <RecordList<CardBatch>
      source={plan.cards}
      rowKey={(batch) => batch.id}
      search={false}
      empty={lang(
        'Follow the printing and handing out of cards here.',
        'Fuatilia uchapishaji na usambazaji wa kadi hapa.',
      )}
      columns={[
        textColumn(WORDS.name(), (batch) => batch.title || cardTypes.label(batch.type), {
          strong: true,
          // A batch without a title already has its type as its name, so the type is added to the
          // detail only when there is a title.
          detail: (batch) => dotted(batch.title && cardTypes.label(batch.type), batch.contactName, batch.contactPhone),
        }),
        {
          header: lang('Progress', 'Maendeleo'),
          width: '30%',
          phone: 'double',
          cell: (batch) => <BatchProgress batch={batch} />,
        },
        amountColumn(lang('Cost', 'Gharama'), (batch) => batchCostOf(batch) || undefined),
        badgeColumn(WORDS.status(), batchLook),
      ]}
      onRowClick={editBatch}
      rowActions={(batch) => [
        { label: WORDS.edit(), run: () => editBatch(batch) },
        { label: WORDS.delete(), danger: true, run: () => deleteBatch(batch) },
      ]}
    />
  );
}
