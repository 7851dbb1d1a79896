/*
 * Lists the registered coffee farmers beside what each has supplied. The supplies reading reduces
 * the cherry deliveries to one entry per farmer, keyed by normalised name, holding total kg and
 * the number of distinct batches. The page waits for that reading, then hands the finished map to
 * the two number columns, which look up each farmer by the same key. Farmers and deliveries are
 * joined by name alone, so both sides must go through nameKey.
 */
import { detailText, groupedByName, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { batchOf } from '#contract/manufacturing/coffee/chain.ts';
import { farmerOf } from '#contract/manufacturing/coffee/growers.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { detailColumn } from '../../history/detail-columns.ts';
import { ofType, totalOf } from '../frame/figures.ts';
import { groupedBy } from '../frame/roll-ups.ts';
import { tabName } from '../frame/tab-names.ts';
import { TypeList } from './record-panel.tsx';

/**
 * Used both to request the deliveries and to pick them out again, because the reading also brings
 * in farmer registrations. Parchment deliveries are not requested, so they add nothing to the
 * totals.
 */
const DELIVERY = 'coffee-cherry-intake';

/** Read with the farmers themselves, not before them. */
const supplies = readFrom(
  ['coffee-farmer', DELIVERY],
  (records) =>
    new Map(
      groupedByName(ofType(records, DELIVERY), farmerOf).map(([farmer, own]) => [
        nameKey(farmer),
        { kg: totalOf(own, 'Cherry kg'), batches: groupedBy(own, batchOf).length },
      ]),
    ),
);

const nameOf = ({ details }: ManufacturingAction) => detailText(details, 'Farmer name');

/**
 * A farmer with no entry in the map shows 0 in both columns. Two deliveries of 120 kg and 80 kg in
 * one batch give 200 kg and 1 batch. The placeholder for an empty name is for display only; the
 * lookups use the name as recorded.
 */
export function View() {
  return (
    <Screen
      title={tabName('coffee-farmers')}
      mainAction={flowAction('coffee-farmer', lang('Register Farmer', 'Sajili Mkulima'))}
    >
      <Loaded resource={supplies}>
        {(supplied) => (
          <TypeList
            type="coffee-farmer"
            dated={false}
            empty={lang(
              'No farmers registered yet. Tap "+ Register Farmer" to add the first one.',
              'Hakuna wakulima waliosajiliwa bado.',
            )}
            columns={[
              textColumn(WORDS.name(), (farmer) => nameOf(farmer) || lang('Unnamed', 'Bila jina'), { strong: true }),
              detailColumn('Village', 'Kijiji'),
              detailColumn('Phone', 'Simu', { phone: 'double' }),
              numberColumn(
                lang('Cherry supplied (kg)', 'Cherry aliyoleta (kg)'),
                (farmer) => supplied.get(nameKey(nameOf(farmer)))?.kg ?? 0,
                { phone: 'double' },
              ),
              numberColumn(lang('Batches', 'Makundi'), (farmer) => supplied.get(nameKey(nameOf(farmer)))?.batches ?? 0),
            ]}
          />
        )}
      </Loaded>
    </Screen>
  );
}
