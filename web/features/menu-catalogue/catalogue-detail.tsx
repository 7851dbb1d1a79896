import { type ItemRow } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { recipeCost } from '../manufacturing-records/materials.ts';
import { moneyText } from '../manufacturing-records/record-money.ts';
import { costedCatalogue } from './catalogue-data.ts';
import { deleteCatalogueItem, editCatalogueItem } from './catalogue-form.tsx';
import { type CatalogueItem, itemCost, type ItemUse, marginOf } from './catalogue-item.ts';
import { ItemPicture } from './item-picture.tsx';

function RowsTable({
  rows,
  header,
  amountOf,
}: {
  rows: ItemRow[];
  header: string;
  amountOf: (row: ItemRow) => number;
}) {
  return (
    <Table<ItemRow>
      rows={rows}
      empty={lang('No recipe yet.', 'Bado hakuna mapishi.')}
      columns={[
        textColumn(WORDS.item(), ({ name }) => name),
        numberColumn(WORDS.quantity(), ({ qty }) => qty, { detail: ({ unit }) => unit }),
        numberColumn(header, (row) => amountOf(row) || null, { format: moneyText, total: true }),
      ]}
    />
  );
}

const GOOD_MARGIN = 50;
const THIN_MARGIN = 20;

function MarginBadge({ margin }: { margin: number }) {
  const belowGood = margin >= THIN_MARGIN ? 'warning' : 'danger';
  return <Badge tone={margin >= GOOD_MARGIN ? 'success' : belowGood}>{`${margin}%`}</Badge>;
}

function describeItem(item: CatalogueItem, readOnly: boolean, close: () => void, use?: ItemUse): RecordLook {
  const { costs = new Map(), items = [] } = costedCatalogue.data ?? {};
  const cost = itemCost(item, items, costs);
  const costLabel = lang('Cost', 'Gharama');
  const priceOf = ({ name, qty }: ItemRow) =>
    (items.find((other) => isSameName(other.name, name))?.price ?? 0) * (qty ?? 1);
  return {
    name: item.name,
    description: item.description,
    badge: item.category ? { label: item.category } : undefined,
    actions: readOnly
      ? []
      : [
          use && {
            label: use.label,
            run() {
              close();
              return use.run(item);
            },
          },
          { label: WORDS.edit(), run: () => void editCatalogueItem(item, { isCharged: Boolean(use) }) },
          { label: WORDS.delete(), danger: true, run: async () => (await deleteCatalogueItem(item)) && close() },
        ],
    summary: (
      <>
        {item.imageUrl && <ItemPicture item={item} size="preview" />}
        <Facts
          facts={[
            { label: WORDS.price(), value: item.price ? moneyText(item.price) : undefined },
            { label: costLabel, value: cost ? moneyText(cost) : undefined },
            {
              label: lang('Margin', 'Faida'),
              value: cost && item.price ? <MarginBadge margin={marginOf(item.price, cost)} /> : undefined,
            },
          ]}
        />
      </>
    ),
    tabs: [
      item.isCombo && {
        id: 'combo',
        label: lang('Combo includes', 'Vilivyomo'),
        content: <RowsTable rows={item.comboItems} header={lang('Sold apart', 'Bei moja moja')} amountOf={priceOf} />,
      },
      {
        id: 'recipe',
        label: lang('Recipe / Ingredients', 'Mapishi'),
        content: <RowsTable rows={item.recipe} header={costLabel} amountOf={(row) => recipeCost([row], costs)} />,
      },
    ],
  };
}

export function viewCatalogueItem(id: string, readOnly = false, use?: ItemUse): void {
  const source = partOf(costedCatalogue, ({ items }) => items.find((item) => item.id === id));
  void openDialog((close) => (
    <RecordDrawer source={source} kind={WORDS.item()} describe={(item) => describeItem(item, readOnly, close, use)} />
  ));
}
