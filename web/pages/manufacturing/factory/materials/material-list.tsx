/*
 * Lists received materials one line at a time, latest first, and offers to receive more or to
 * report a shortage. The lines come from materialLines in the shared catalogue data and are only
 * reversed here. A row is a single material, but a correction goes to the whole action it came
 * from, since one receipt may hold several lines.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import type { MaterialLine } from '#features/manufacturing-records/materials.ts';
import { materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { CorrectableList } from '../../corrections/correctable-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { materialColumns } from './material-columns.ts';

/**
 * Makes a reversed copy, as the array belongs to materialLines and its other readers rely on its
 * order. Until the data has arrived the list is empty.
 */
const latestLines = joined([materialLines], () => materialLines.data?.toReversed() ?? []);

export function View() {
  // The fresh read is asked of materialLines, the source; latestLines only derives from it.
  useFresh(materialLines);
  return (
    <Screen
      title={lang('Materials', 'Malighafi')}
      mainAction={flowAction('stock-receive', lang('Receive Materials', 'Pokea Malighafi'))}
      moreActions={[flowAction('procurement-need', lang('Shortage request', 'Ombi la upungufu'))]}
    >
      <CorrectableList<MaterialLine>
        id="tblMaterials"
        source={latestLines}
        rowKey={({ key }) => key}
        target={({ action }) => action}
        empty={lang(
          'No materials received yet. Tap "+ Receive Materials" to add.',
          'Bado hakuna malighafi. Gusa "+ Pokea Malighafi" kuongeza.',
        )}
        columns={[
          ...materialColumns(),
          textColumn(WORDS.supplier(), ({ action }) => detailText(action.details, 'Supplier'), { phone: 'hidden' }),
          dateColumn(WORDS.date(), ({ day }) => day, { phone: 'hidden' }),
        ]}
      />
    </Screen>
  );
}
