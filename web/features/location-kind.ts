import { lang } from '#core/language.ts';

/** Whatever is not a warehouse is a shop. */
export function kindLabel(kind: string | undefined): string {
  return kind === 'warehouse' ? lang('Warehouse', 'Ghala') : lang('Shop', 'Duka');
}
