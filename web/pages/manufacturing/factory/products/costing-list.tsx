/*
 * Lists the products with their price, cost, profit a unit and margin. The rows come ready costed
 * from `costedProducts`, and the columns only subtract, compare and format. Profit and margin
 * appear only where price and cost are both above zero.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { marginOf } from '#features/menu-catalogue/catalogue-item.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { modeWords } from '../mode-words.ts';
import { type CostedProduct, costedProducts, nameColumn, priceColumn, viewProduct } from './product-columns.ts';

/**
 * Guards the profit and margin columns. Without it, a product priced 500 with a cost of 0 would
 * show a profit of 500, as if it cost nothing to make.
 */
const isCosted = ({ price, cost }: CostedProduct) => price > 0 && cost > 0;

export function View() {
  useFresh(costedProducts, 30_000);
  useFresh(inventory, 30_000);
  return (
    <Screen
      title={lang('Costing', 'Gharama')}
      description={lang(
        'Each recipe at the average cost of the materials received.',
        'Kila pishi kwa wastani wa gharama za malighafi zilizopokelewa.',
      )}
    >
      <RecordList<CostedProduct>
        source={costedProducts}
        rowKey={({ id }) => id}
        onRowClick={viewProduct}
        empty={modeWords().noProducts}
        emptyAction={flowAction('menu-item', modeWords().addProduct)}
        columns={[
          nameColumn(),
          priceColumn(),
          numberColumn(lang('Cost', 'Gharama'), ({ cost }) => cost || null, { format: moneyText }),
          numberColumn(
            lang('Profit a unit', 'Faida kwa kimoja'),
            (item) => (isCosted(item) ? item.price - item.cost : null),
            { format: moneyText },
          ),
          numberColumn(
            lang('Margin', 'Asilimia ya faida'),
            (item) => (isCosted(item) ? marginOf(item.price, item.cost) : null),
            {
              format: (margin) => `${margin}%`,
              // An uncosted row yields false and so gets no tone. At a price of 1,000, a cost of
              // 1,200 is 'danger', while a cost of exactly 1,000 still counts as 'success'.
              tone: (item) => isCosted(item) && (item.cost > item.price ? 'danger' : 'success'),
              phone: 'status',
            },
          ),
        ]}
      />
    </Screen>
  );
}
