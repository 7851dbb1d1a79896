/*
 * Opens the full lists of materials and products in a sheet, behind the shortened cards of the
 * overview. Both functions map a shared resource to plain rows and pass them on with a title, a
 * text for the empty list and an action to add an entry.
 */
import { formatQuantity } from '#core/money.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import { Badge } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { openListSheet } from '../../frame/list-sheet.tsx';
import { products } from '../factory-data.ts';
import { costText } from '../materials/material-columns.ts';
import { modeWords } from '../mode-words.ts';

export function openMaterialsSheet(): void {
  const words = modeWords();
  // A cost of 0 gives no badge, since spreading false adds nothing. The keywords repeat the
  // badge's amount as plain text.
  const source = partOf(materialLines, (lines) =>
    lines.map((line) => ({
      title: line.name,
      detail: line.qty ? `${formatQuantity(line.qty)} ${line.unit}` : '',
      ...(line.cost > 0 && { keywords: costText(line), trailing: <Badge>{costText(line)}</Badge> }),
    })),
  );
  // The source is a resource and not an array, so the sheet can be opened before the materials
  // have loaded.
  openListSheet({
    title: words.materials,
    source,
    empty: words.noMaterials,
    add: flowAction('stock-receive', words.addMaterial),
  });
}

export function openProductsSheet(): void {
  const words = modeWords();
  const source = partOf(products, (items) =>
    items.map(({ name, price }) => ({
      title: name,
      ...(price > 0 && { keywords: moneyText(price), trailing: <Badge>{moneyText(price)}</Badge> }),
    })),
  );
  openListSheet({
    title: words.catalogue,
    source,
    empty: words.noProducts,
    add: flowAction('menu-item', words.addProduct),
  });
}
