/*
 * Shows the plant's stock position next to the runs, mixes and moves, one tab each. The stock tab
 * is computed per product by stock.ts, while the other three list records through typePanel and
 * vanish when their stage is off. Runs and mixes share tonnesList to print several products in one
 * cell, and moves are narrowed to the places where the current role works.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { consumedBy, outputsOf, type StockRow } from '#contract/manufacturing/crushing/stock-position.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { usualTypeLabel } from '../../history/action-words.ts';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { crushingFmt, outputOf, tonnesText, yieldText } from '../frame/figures.ts';
import { tabs } from '../frame/names.ts';
import { roles, settings } from '../frame/quarry.ts';
import { runStages } from '../frame/terms.ts';
import { stockFigures, stockPosition, tonnesList } from './stock.ts';
import { counted, NOT_ON_PHONE, said, termColumn, TITLE, typePanel } from './type-list.tsx';

/**
 * One row for each product, keyed by its name, so names must be unique in the position. The number
 * columns follow the order of stockFigures, and a figure added there appears here without further
 * change.
 */
function StockTable() {
  useFresh(stockPosition, 30_000);
  const figures = stockFigures().map(([header, field]) =>
    numberColumn<StockRow>(header, (row) => row[field], {
      format: crushingFmt,
      strong: field === 'balance',
      // A negative figure means that more was used or weighed out than was recorded as made: 40 t
      // produced and 55 t dispatched leave a balance of -15, in the danger tone.
      tone: (row) => row[field] < 0 && 'danger',
    }),
  );
  return (
    <RecordList<StockRow>
      source={stockPosition}
      rowKey={({ name }) => name}
      search={false}
      paged={false}
      empty={lang('No production or dispatch recorded yet.', 'Hakuna uzalishaji au usafirishaji bado.')}
      columns={[textColumn(WORDS.product(), ({ name }) => name, { strong: true }), ...figures]}
    />
  );
}

/**
 * Puts the output tonnes first and their share of the input in brackets. When yieldText gives
 * nothing for the pair, the whole cell stays empty, tonnes included; the output column still has
 * them.
 */
function runYield({ details }: ManufacturingAction): string | undefined {
  const share = yieldText(outputOf(details), detailNumber(details, 'Input (t)'));
  return share && `${tonnesText(outputOf(details))} (${share})`;
}

/**
 * Keeps a move when either end is a place the role works at, so both the sending and the receiving
 * site see it.
 */
function touchesOwnPlace({ details }: ManufacturingAction): boolean {
  // Moves store the location's name but access goes by id, so the name is looked up in the
  // settings. The match is exact, and a name that is not found gives an empty id.
  const idOf = (key: string) => settings().locations?.find(({ name }) => name === detailText(details, key))?.id ?? '';
  return ['From location', 'To location'].map(idOf).some(roles.access.value.worksAt);
}

export function View() {
  // Written by hand and not through typePanel, so this tab does not depend on a stage being on.
  // Stock is not a record type of its own; its form is therefore the one for a run, which is what
  // adds production.
  const stock = {
    id: 'stock',
    label: lang('Stock', 'Stoki'),
    form: { flow: TYPE.run, label: usualTypeLabel(TYPE.run) },
    content: <StockTable />,
  };
  // Outputs of zero tonnes are filtered out of the cell, so a run lists just the products it made.
  const runs = typePanel(TYPE.run, lang('Runs', 'Mizunguko'), {
    columns: [
      recordDateColumn(),
      termColumn('Stage', runStages.label, TITLE),
      said('Operator'),
      counted('Hours', NOT_ON_PHONE),
      counted('Input (t)'),
      textColumn(
        lang('Output (t)', 'Uzalishaji (t)'),
        ({ details }) => tonnesList(outputsOf(details).filter(({ tonnes }) => tonnes > 0)),
        { phone: 'double' },
      ),
      textColumn(lang('Yield', 'Ufanisi'), runYield, { nowrap: true }),
    ],
  });
  const mixes = typePanel(TYPE.mix, lang('Mixes', 'Michanganyiko'), {
    columns: [
      recordDateColumn(),
      said('Product', TITLE),
      counted('Quantity (t)'),
      textColumn(lang('Consumed', 'Imetumika'), ({ details }) => tonnesList(consumedBy(details)), { phone: 'wide' }),
      said('Note', NOT_ON_PHONE),
    ],
  });
  const moves = typePanel(TYPE.move, lang('Moves', 'Uhamisho'), {
    filter: touchesOwnPlace,
    columns: [
      recordDateColumn(),
      said('Product', TITLE),
      counted('Quantity (t)'),
      said('From location'),
      said('To location'),
      said('Note', NOT_ON_PHONE),
    ],
  });
  return <RecordTabs title={tabs.label('crushing-plant')} panels={[stock, runs, mixes, moves]} />;
}
