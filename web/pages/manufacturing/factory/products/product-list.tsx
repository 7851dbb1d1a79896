/*
 * Lists the products with the units sold and revenue of each. `soldProducts` joins the product
 * records with the parsed sales by name, and the view draws that joined list with a total under
 * revenue. Opening a row goes through the shared `viewProduct`.
 */
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import type { CatalogueItem } from '#features/menu-catalogue/catalogue-item.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn } from '#ui/table/columns.tsx';
import { CorrectableList } from '../../corrections/correctable-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { belowTitle } from '../../frame/trade-place.tsx';
import { products, sales } from '../factory-data.ts';
import { modeWords } from '../mode-words.ts';
import { nameColumn, priceColumn, viewProduct } from './product-columns.ts';
import { salesBy } from './sale-lines.ts';

type SoldProduct = CatalogueItem & { qty: number; revenue: number };

const soldProducts = joined([products, sales], (): SoldProduct[] => {
  // Sales carry a product name, so both sides are brought to the same `nameKey` before they are
  // matched. A sale whose key fits no product adds nothing to this list.
  const sold = new Map(salesBy(sales.data ?? [], ({ name }) => nameKey(name)).map((total) => [total.key, total]));
  // The order of the spreads matters. The zeros come first, the sales total overrides them, and
  // the product comes last so that its own fields win. A product sold 3 times for 1,500 gets qty 3
  // and revenue 1,500; an unsold one keeps 0 and 0.
  return (products.data ?? []).map((product) => ({
    qty: 0,
    revenue: 0,
    ...sold.get(nameKey(product.name)),
    ...product,
  }));
});

export function View() {
  useFresh(soldProducts, 30_000);
  const words = modeWords();
  return (
    <Screen
      title={words.products}
      description={belowTitle()}
      mainAction={flowAction('sale-record', lang('Counter sale', 'Mauzo ya kaunta'))}
      moreActions={[flowAction('menu-item', words.addProduct)]}
    >
      <CorrectableList<SoldProduct>
        id="tblProducts"
        source={soldProducts}
        rowKey={({ id }) => id}
        target={({ action }) => action}
        onRowClick={viewProduct}
        empty={lang('No products recorded yet.', 'Bado hakuna bidhaa zilizosajiliwa.')}
        emptyAction={flowAction('menu-item', words.addProduct)}
        columns={[
          nameColumn(),
          priceColumn(),
          numberColumn(lang('Units sold', 'Zilizouzwa'), ({ qty }) => qty),
          numberColumn(lang('Revenue', 'Mapato'), ({ revenue }) => revenue, { format: moneyText, total: true }),
        ]}
      />
    </Screen>
  );
}
