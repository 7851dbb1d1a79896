/*
 * Shows quarry activity and blasts as two tabs of plain record lists. Each panel is built by
 * typePanel from shared column makers and is left out when its stage is off. The explosive
 * quantity is the one column put together here, as it joins two fields. Neither list offers row
 * actions or an approval column.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { tabs } from '../frame/names.ts';
import { counted, NOT_ON_PHONE, processColumn, said, TITLE, typePanel } from './type-list.tsx';

export function View() {
  const activity = typePanel(TYPE.activity, lang('Quarry activity', 'Shughuli za machimbo'), {
    columns: [
      recordDateColumn(),
      processColumn(TITLE),
      said('Equipment'),
      said('Operator'),
      counted('Trips'),
      counted('Tonnage'),
      counted('Hours'),
      said('Note', NOT_ON_PHONE),
    ],
  });
  const blasts = typePanel(TYPE.blast, lang('Blasts', 'Milipuko'), {
    columns: [
      recordDateColumn(),
      said('Blaster', TITLE),
      said('Target material', NOT_ON_PHONE),
      said('Explosive'),
      textColumn(lang('Qty', 'Kiasi'), ({ details }) => {
        // Kept as text, since it is printed next to its unit: '25' and 'kg' give "25 kg". An empty
        // quantity leaves the cell empty, so a unit never stands alone.
        const quantity = detailText(details, 'Explosive qty');
        return quantity && `${quantity} ${detailText(details, 'Explosive unit')}`;
      }),
      counted('Holes (RM)', NOT_ON_PHONE),
      counted('CBM'),
      counted('Tonnage'),
      said('Area / bench'),
    ],
  });
  return <RecordTabs title={tabs.label('crushing-quarry')} panels={[activity, blasts]} />;
}
