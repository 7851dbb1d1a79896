interface ItemKind {
  itemType?: string;
  trackingMode?: string;
  quantityOnHand?: number;
  reorderLevel?: number;
}

/** The type decides. Older records have none, and are told by their tracking mode or by their figures. */
export function isServiceItem(item: ItemKind): boolean {
  const type = item.itemType?.trim().toLowerCase();
  if (type === 'goods' || type === 'package') return false;
  if (type === 'service') return true;
  const mode = item.trackingMode?.trim().toLowerCase();
  return mode ? mode !== 'stocked' : !item.quantityOnHand && !item.reorderLevel;
}

export function holdsStock(item: ItemKind): boolean {
  return item.itemType !== 'package' && !isServiceItem(item);
}
