/*
 * Asks for a machine's registration, type and fuel details in a dialog, puts it on the fleet's
 * register and hands the plate back to the caller. The fuel tanks are loaded before the dialog
 * opens, so that a default tank and the tank options can be drawn from them. On submit, register
 * sends the values and reloads the vehicle list before it reports success. Where no fleet is live,
 * the trimmed plate is the answer and nothing is registered.
 */
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { textOptions } from '../../forms/common-fields.ts';
import {
  defaultTank,
  ensureEquipment,
  fleetTanks,
  fleetVehicles,
  isFleetLive,
  tankName,
} from '../fleet/fleet-register.ts';
import { litresText } from '../frame/figures.ts';
import { settings } from '../frame/quarry.ts';
import { fuelTypes, headOf } from '../frame/terms.ts';

interface Values {
  plate: string;
  kind: string;
  usesFuel: boolean;
  fuelType: string;
  burnRate: number | null;
  tankId: string;
}

function tankOptions() {
  const tanks = (fleetTanks.data ?? []).map((tank) => ({
    value: tank.tankId,
    label: `${tankName(tank)} (${dotted(litresText(tank.balanceLitres ?? 0), tank.fuelType && fuelTypes.label(tank.fuelType))})`,
  }));
  const label =
    tanks.length > 0
      ? lang('Optional — link reservoir', 'Si lazima — unganisha tanki')
      : lang('No tank yet — create one in Tarvolt Fuel', 'Hakuna tanki — tengeneza kwenye Tarvolt Mafuta');
  // The first option has an empty value, which stands for no tank; its label tells whether there
  // are tanks to link.
  return [{ value: '', label }, ...tanks];
}

async function register({ plate, kind, usesFuel, fuelType, burnRate, tankId }: Values) {
  // Without a fleet the plate is simply taken.
  if (!(await isFleetLive())) return succeed(plate.trim());
  // A blank or zero burn rate and an unset tank are sent as undefined and not as 0 or an empty id.
  // The whole group is spread in only when the machine uses fuel, so values left in the hidden
  // fields are not sent.
  const fuel = { fuelType, burnRateLitresPerHour: burnRate || undefined, linkedFuelTankId: tankId || undefined };
  const machine = await ensureEquipment(plate, {
    ownershipType: 'own',
    equipmentKind: kind.trim() || undefined,
    usesFuel,
    ...(usesFuel && fuel),
  });
  if (!machine) return lang('Could not register the equipment.', 'Imeshindwa kusajili mtambo.');
  // Reloaded before success is reported, so that the equipment picker can offer the machine with
  // its burn rate and tank.
  await fleetVehicles.load();
  return succeed(plate.trim());
}

/** Puts the company's own plant on the fleet's register, and answers its plate. */
export async function openEquipmentDialog(plate: string): Promise<string | undefined> {
  // If the tanks cannot be loaded, no dialog opens and the caller gets undefined.
  if (!(await forDialog(fleetTanks.load()))) return undefined;
  const tankId = defaultTank()?.tankId ?? '';
  const initial: Values = { plate, kind: '', usesFuel: true, fuelType: 'diesel', burnRate: null, tankId };
  return openFormDialog({
    title: lang('Register equipment', 'Sajili mtambo'),
    initial,
    submit: register,
    body: ({ fields }) => (
      <>
        <TextField required label={lang('Registration number', 'Namba ya usajili')} field={fields.plate} />
        <SuggestField
          label={headOf('Equipment type')}
          options={textOptions(settings().equipmentTypes ?? [])}
          field={fields.kind}
        />
        <SwitchField wide label={lang('Uses fuel', 'Hutumia mafuta')} field={fields.usesFuel} />
        {fields.usesFuel.value && (
          <>
            <SelectField<string>
              label={lang('Fuel type', 'Aina ya mafuta')}
              options={fuelTypes.options()}
              field={fields.fuelType}
            />
            <NumberField
              nullable
              min={0}
              suffix="L/hr"
              label={lang('Burn rate', 'Kiwango cha matumizi')}
              field={fields.burnRate}
            />
            <SelectField<string> wide label={headOf('Fuel tank')} options={tankOptions()} field={fields.tankId} />
          </>
        )}
      </>
    ),
  });
}
