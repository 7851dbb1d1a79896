/*
 * Shows two registers on one screen: the inspections that were carried out and the defects that
 * were found. Each has its own action for adding a record, the inspection's in the screen title
 * and the defect's beside its heading.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { driverColumn, severityColumn } from '../fleet-columns.ts';

export function View() {
  // The action names a form while the list names a record type, and the two differ: `inspection`
  // goes with `inspection_check`, `vehicleDefect` with `vehicle_defect`. Both lists need the
  // vehicles for their vehicle column. In the result column only `failed` gets the danger tone,
  // and any other status is drawn as a success, so a new status would appear green unless it is
  // handled here.
  return (
    <Screen title={lang('Inspections', 'Ukaguzi')} mainAction={newAction('inspection', label('inspection'))}>
      <RegisterList<'inspection_check'>
        type="inspection_check"
        needs={['vehicle']}
        columns={[
          vehicleColumn(),
          textColumn(WORDS.type(), (check) => label(check.inspectionType)),
          dateColumn(WORDS.date(), (check) => check.inspectedAt),
          driverColumn(),
          badgeColumn(lang('Result', 'Matokeo'), ({ status }) => ({
            label: label(status),
            tone: status === 'failed' ? 'danger' : 'success',
          })),
        ]}
      />
      <RegisterList<'vehicle_defect'>
        type="vehicle_defect"
        needs={['vehicle']}
        heading={lang('Defects', 'Kasoro')}
        buttons={[newAction('vehicleDefect', lang('Defect', 'Kasoro'))]}
        columns={[
          textColumn(lang('Defect', 'Kasoro'), (defect) => defect.title, { strong: true }),
          vehicleColumn(),
          severityColumn((defect) => defect.severity),
          textColumn(lang('Blocks vehicle', 'Inazuia gari'), (defect) =>
            defect.blocksVehicle ? WORDS.yes() : WORDS.no(),
          ),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
