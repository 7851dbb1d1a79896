/*
 * Opens a drawer on one coffee batch with its weights, its yield and a history of its actions.
 * openBatchDrawer selects the batch by reference from the shared batches source, and lookOf turns
 * it into what the drawer displays. Each action becomes one timeline entry, whose detail line
 * measuresOf puts together.
 */
import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { namedDetails, shownText } from '../../history/detail-words.ts';
import { PHASE_NAMES, typeName } from '../frame/chain-words.ts';
import { batches } from '../frame/coffee-log.ts';
import { kgText } from '../frame/figures.ts';
import { type Batch, furthestPhase, yieldVariance } from '../frame/roll-ups.ts';
import { HEADS } from '../frame/terms.ts';

/**
 * Tests detail keys, ignoring case: kg as a whole word, a percent sign anywhere, "count" at the
 * end, or exactly Score or Result. "Net kg" and "Bag count" match; "Grade" does not and is added
 * separately in measuresOf.
 */
const MEASURE = /\bkg\b|%|count$|^Score$|^Result$/i;

function measuresOf({ actionType, details }: ManufacturingAction): string {
  // The "(TZS)" test is needed because a price per kg would otherwise match on kg and put money
  // into the history. Details with an empty value are dropped too.
  const measures = namedDetails({ actionType, details }).filter(
    ({ key, value }) => MEASURE.test(key) && !key.includes('(TZS)') && value,
  );
  // Who or what the action concerned comes first, then the grade, then each measure with its
  // label, such as "Net kg: 60".
  return dotted(
    detailText(details, 'Farmer', 'Vendor', 'Buyer', 'Handed to', 'Movement ref'),
    detailText(details, 'Grade'),
    ...measures.map(({ key, label, value }) => `${label}: ${shownText(key, value)}`),
  );
}

function lookOf(batch: Batch): RecordLook {
  const phase = furthestPhase(batch);
  const variance = yieldVariance(batch);
  // Gives false for a weight of 0, so a batch that never moved hands Facts no "Moved" or "Lost in
  // transit" entry.
  const weight = (label: string, kg: number) => kg > 0 && { label, value: kgText(kg) };
  // Entries keep the order of batch.actions; nothing is sorted here.
  const entries = batch.actions.map((action) => ({
    title: typeName(action.actionType),
    time: formatDateTime(action.createdAt),
    detail: measuresOf(action),
  }));
  // The regrade badge takes precedence over the furthest phase, and with neither the badge is
  // falsy. The yield fact needs a variance, so a varianceReason without one is not shown.
  return {
    name: batch.batch,
    description: dotted(capitalise(batch.cropType), batch.grade),
    badge: batch.regrade
      ? { label: lang('Regrade', 'Panga daraja upya'), tone: 'danger' }
      : phase && { label: lang(...PHASE_NAMES[phase]), tone: 'info' },
    summary: (
      <Facts
        facts={[
          weight('Cherry', batch.cherryKg),
          weight(lang('Dry coffee', 'Kahawa kavu'), batch.parchmentKg),
          weight(lang('Green coffee', 'Punje za kijani'), batch.greenKg),
          weight(lang('Moved', 'Iliyohamishwa'), batch.movedKg),
          weight(lang('Lost in transit', 'Iliyopotea njiani'), batch.movedLossKg),
          variance && {
            label: lang('Yield', 'Mavuno'),
            value: dotted(variance.label, batch.varianceReason),
            tone: variance.tone,
          },
        ]}
      />
    ),
    tabs: [
      {
        id: 'history',
        label: lang('History', 'Historia'),
        count: entries.length,
        content: <Timeline entries={entries} />,
      },
    ],
  };
}

export function openBatchDrawer(reference: string): void {
  // The drawer receives a source derived from batches instead of a batch looked up once. If no
  // batch has this reference, find gives undefined.
  const source = partOf(batches, (all) => all.find(({ batch }) => batch === reference));
  // `void` marks the promise as deliberately not awaited: the caller gets control back at once.
  void openDialog(() => <RecordDrawer source={source} kind={HEADS.batch()} describe={lookOf} />);
}
