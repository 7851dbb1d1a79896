/*
 * Lists the products with the most stock on hand, ranked from 1. The component keeps the shared
 * `products` resource fresh, and the list is sorted and cut inside the loading wrapper, once rows
 * exist.
 */
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { productName, products } from '../products/product-data.ts';

/**
 * Also sets the length of the recent orders in sales.tsx, so a change here alters both lists.
 */
export const ROWS_SHOWN = 5;

/**
 * A product without a quantity sorts as 0 but shows a dash, which keeps unknown stock apart from a
 * real zero. `toSorted` works on a copy, because the rows belong to the shared resource and other
 * screens read them too.
 */
export function TopProducts() {
  useFresh(products);
  const empty = lang(
    'Product rankings will appear as products are synced from inventory.',
    'Cheo cha bidhaa kitaonekana bidhaa zinaposawazishwa kutoka stoo.',
  );
  return (
    <Card
      title={lang('Top Products', 'Bidhaa Zinazoongoza')}
      description={lang('By stock on hand', 'Kwa stoki iliyopo')}
    >
      <Loaded resource={products}>
        {(listed) => (
          <ShortList most={ROWS_SHOWN} empty={empty}>
            {listed
              .toSorted((first, second) => (second.quantity ?? 0) - (first.quantity ?? 0))
              .slice(0, ROWS_SHOWN)
              .map((product, index) => (
                <Item
                  key={product.product_id}
                  leading={<Badge>{index + 1}</Badge>}
                  title={productName(product) || WORDS.product()}
                  detail={
                    lang('Stock on hand: ', 'Stoki iliyopo: ') +
                    (product.quantity == null ? '—' : formatQuantity(product.quantity))
                  }
                  trailing={formatMoney(product.sellingPrice)}
                />
              ))}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}
