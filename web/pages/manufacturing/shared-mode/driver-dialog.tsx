import { detailText } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { actionsOf, postAction } from '#features/manufacturing-records/action-data.ts';
import { askSamePerson } from '#features/namesakes/ask-same-person.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { fleetSlot } from './fleet-slot.ts';

interface Haulier {
  name: string;
  phone: string;
  vehicle: string;
  licence: string;
}

type NewDriver = Pick<Haulier, 'name' | 'vehicle'>;

const ownDrivers = actionsOf('coffee-driver');

/** The driver who has this name already, from the fleet's register where that answers, else from the plant's records. */
async function driverNamed(name: string): Promise<Haulier | undefined> {
  const fleet = fleetSlot.peek();
  if (fleet && (await fleet.load())) {
    const known = fleet.drivers().find(({ fullName = '' }) => isSameName(fullName, name));
    const { fullName = '', phone = '', licenceNumber = '', defaultPlateNumber = '' } = known ?? {};
    return known && { name: fullName, phone, licence: licenceNumber, vehicle: defaultPlateNumber };
  }
  await ownDrivers.load();
  const known = ownDrivers.data?.findLast(({ details }) => isSameName(detailText(details, 'Driver name'), name));
  const said = (key: string) => detailText(known?.details ?? {}, key);
  return (
    known && {
      name: said('Driver name'),
      phone: said('Phone'),
      licence: said('License / ID'),
      vehicle: said('Vehicle reg'),
    }
  );
}

const digitsOf = (text: string) => text.replaceAll(/[^a-z\d]/gi, '').toLowerCase();

/** The same person for certain: one detail agrees, and none differs. */
function isSurelySame(known: Haulier, typed: Haulier): boolean {
  const pairs = (['phone', 'licence'] as const).map((key) => [digitsOf(known[key]), digitsOf(typed[key])]);
  const told = pairs.filter(([one, other]) => one && other);
  return told.length > 0 && told.every(([one, other]) => one === other);
}

/** A name alone does not tell who somebody is. Answers what to save, or a text for a name that must be told apart. */
async function identified(typed: Haulier): Promise<Haulier | string> {
  const known = await driverNamed(typed.name);
  if (!known) return typed;
  if (isSurelySame(known, typed) || (await askSamePerson(known.name, known.phone || known.licence))) {
    // Only what was empty is filled in.
    return {
      name: known.name,
      phone: known.phone || typed.phone,
      licence: known.licence || typed.licence,
      vehicle: typed.vehicle || known.vehicle,
    };
  }
  const example = `${typed.name} (${typed.phone || typed.licence || typed.vehicle || '2'})`;
  return lang(
    `Give a name that tells them apart, such as "${example}".`,
    `Weka jina linalowatofautisha, kama "${example}".`,
  );
}

/** In the fleet's register where that answers, and only then as a record of the plant's own. */
async function saveHaulier({ name, phone, vehicle, licence }: Haulier) {
  const fleet = fleetSlot.peek();
  const saved =
    fleet && (await fleet.load())
      ? await fleet.saveDriver({
          fullName: name,
          phone,
          licenceNumber: licence,
          defaultPlateNumber: vehicle,
          engagement: 'third_party',
        })
      : await postAction('coffee-driver', {
          'Driver name': name,
          Phone: phone,
          'License / ID': licence,
          'Vehicle reg': vehicle,
        });
  return saved.ok ? saved : lang('Could not register driver.', 'Imeshindwa kusajili dereva.');
}

async function hireDriver(fullName: string): Promise<NewDriver | undefined> {
  const { VexlaHrEmployee } = await import('#features/hr/add-employee.tsx');
  let hired: NewDriver | undefined;
  await VexlaHrEmployee.openCreate({
    fullName,
    jobTitle: lang('Driver', 'Dereva'),
    department: 'Fleet',
    onCreated: (employee) => (hired = { name: employee.fullName || fullName, vehicle: '' }),
  });
  if (hired) toast(lang('Employee added in HR.', 'Mfanyakazi ameongezwa kwenye HR.'));
  return hired;
}

/** Registers a haulier, or hands an employee on to HR. */
export async function openDriverDialog(typedName = ''): Promise<NewDriver | undefined> {
  const driver = await openFormDialog({
    title: lang('Register driver', 'Sajili dereva'),
    class: 'mf-driver-dialog',
    submitLabel: lang('Continue', 'Endelea'),
    initial: { type: 'third_party', name: typedName, phone: '', vehicle: '', licence: '' },
    async submit(values) {
      const named = { ...values, name: values.name.trim() };
      if (named.type === 'employee') return succeed(named);
      const haulier = await identified(named);
      if (typeof haulier === 'string') return haulier;
      const saved = await saveHaulier(haulier);
      return typeof saved === 'string' ? saved : succeed({ ...named, ...haulier });
    },
    body: ({ fields }) => (
      <>
        <SelectField
          wide
          id="mfQdType"
          label={WORDS.type()}
          field={fields.type}
          options={[
            { value: 'third_party', label: lang('Third-party haulier', 'Msafirishaji wa nje') },
            { value: 'employee', label: lang('Employee (HR payroll)', 'Mfanyakazi (HR)') },
          ]}
        />
        {fields.type.value === 'third_party' && (
          <>
            <TextField
              autoFocus
              id="mfQdName"
              label={lang('Driver name', 'Jina la dereva')}
              field={fields.name}
              required={lang('Driver name is required.', 'Jina la dereva linahitajika.')}
            />
            <TextField id="mfQdPhone" type="tel" label={WORDS.phone()} field={fields.phone} />
            <TextField
              id="mfQdVeh"
              label={lang('Vehicle reg', 'Namba ya gari')}
              placeholder="T123 ABC"
              field={fields.vehicle}
            />
            <TextField id="mfQdLic" label={lang('License / ID', 'Leseni / Kitambulisho')} field={fields.licence} />
          </>
        )}
        <Text tone="neutral" size="small">
          {lang(
            'HR employees use the same Add Employee form as HR & Payroll.',
            'Wafanyakazi wa HR wanatumia fomu ileile ya Ongeza Mfanyakazi.',
          )}
        </Text>
      </>
    ),
  });
  if (driver?.type === 'employee') return hireDriver(driver.name);
  if (driver) toast(lang('Driver registered.', 'Dereva amesajiliwa.'));
  return driver;
}
