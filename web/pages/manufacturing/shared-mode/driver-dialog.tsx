/*
 * Asks for a driver, registers them and answers their name and vehicle, or undefined when nobody
 * was registered. A haulier is checked and saved while the form is still open, so a refusal can be
 * put right there. An employee passes through the form unsaved and is registered after HR's own
 * form. Both ways run through `identified`, which looks for a namesake, and then `saveDriver`.
 * Looking up and saving choose between the fleet's register and the plant's records by the same
 * test.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { actionsOf, postAction } from '#features/manufacturing-records/action-data.ts';
import { askSamePerson } from '#features/namesakes/ask-same-person.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { type FleetLink, fleetSlot } from './fleet-slot.ts';

interface Haulier {
  name: string;
  phone: string;
  vehicle: string;
  licence: string;
}

/**
 * What the caller gets back; phone and licence serve the registering alone.
 */
type NewDriver = Pick<Haulier, 'name' | 'vehicle'>;

const ownDrivers = actionsOf('coffee-driver');

/** The driver who has this name already, from the fleet's register where that answers, else from the plant's records. */
async function driverNamed(name: string): Promise<Haulier | undefined> {
  const fleet = fleetSlot.peek();
  // Once the register has loaded, its answer is final: a name missing there is not looked for in
  // the plant's records.
  if (fleet && (await fleet.load())) {
    const known = fleet.drivers().find(({ fullName = '' }) => isSameName(fullName, name));
    // Missing fields become empty strings, which `digitsOf` and the comparisons after it need.
    const { fullName = '', phone = '', licenceNumber = '', defaultPlateNumber = '' } = known ?? {};
    return known && { name: fullName, phone, licence: licenceNumber, vehicle: defaultPlateNumber };
  }
  await ownDrivers.load();
  // When several records carry the name, the last in the list is taken.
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

/**
 * Keeps letters as well as digits, since licences may hold both: "AB-12 34" and "ab1234" come out
 * equal.
 */
const digitsOf = (text: string) => text.replaceAll(/[^a-z\d]/gi, '').toLowerCase();

/** The same person for certain: one detail agrees, and none differs. */
function isSurelySame(known: Haulier, typed: Haulier): boolean {
  const pairs = (['phone', 'licence'] as const).map((key) => [digitsOf(known[key]), digitsOf(typed[key])]);
  // A detail that either side lacks tells nothing and is left out. The length check matters
  // because `every` is true of an empty list, which would make two people with nothing to compare
  // the same. An equal phone with one licence missing passes; an equal phone with two different
  // licences does not.
  const told = pairs.filter(([one, other]) => one && other);
  return told.length > 0 && told.every(([one, other]) => one === other);
}

/** A name alone does not tell who somebody is. Answers what to save, or the name that tells them from a namesake. */
async function identified(typed: Haulier, unlike = '2'): Promise<Haulier | string> {
  const known = await driverNamed(typed.name);
  if (!known) return typed;
  // The question is asked only when the details do not settle it. On a match the known name, phone
  // and licence win over the typed ones, but the typed vehicle wins over the known one.
  if (isSurelySame(known, typed) || (await askSamePerson(known.name, known.phone || known.licence))) {
    // Only what was empty is filled in.
    return {
      name: known.name,
      phone: known.phone || typed.phone,
      licence: known.licence || typed.licence,
      vehicle: typed.vehicle || known.vehicle,
    };
  }
  // The first detail at hand goes behind the name: "A" with the phone 0700 becomes "A (0700)", and
  // with no details at all "A (2)".
  return `${typed.name} (${typed.phone || typed.licence || typed.vehicle || unlike})`;
}

const notRegistered = () => lang('Could not register driver.', 'Imeshindwa kusajili dereva.');

type Engagement = Pick<Parameters<FleetLink['saveDriver']>[0], 'engagement' | 'employeeId'>;

/** In the fleet's register where that answers, and only then as a record of the plant's own. */
async function saveDriver(
  { name, phone, vehicle, licence }: Haulier,
  engagement: Engagement = { engagement: 'third_party' },
  headers?: Record<string, string>,
): Promise<Result> {
  const fleet = fleetSlot.peek();
  if (!fleet || !(await fleet.load())) {
    // `driverNamed` reads these same keys back, so a change to one has to be made in both places
    // or known drivers are no longer found.
    const details = { 'Driver name': name, Phone: phone, 'License / ID': licence, 'Vehicle reg': vehicle };
    return postAction('coffee-driver', details, headers);
  }
  return fleet.saveDriver(
    {
      fullName: name,
      phone,
      licenceNumber: licence,
      defaultPlateNumber: vehicle,
      ...engagement,
    },
    headers,
  );
}

/** HR has them by now, so a namesake is told apart here, and not by another try. */
async function hireDriver(fullName: string): Promise<NewDriver | undefined> {
  const { VexlaHrEmployee } = await import('#features/hr/add-employee.tsx');
  const hired = await VexlaHrEmployee.openCreate({
    fullName,
    jobTitle: lang('Driver', 'Dereva'),
    department: 'Fleet',
  });
  // Without a hired employee there is nobody to register, so the caller gets undefined.
  if (!hired) return undefined;
  toast(lang('Employee added in HR.', 'Mfanyakazi ameongezwa kwenye HR.'));
  const { employeeId, employeeNumber, phone = '' } = hired;
  const typed = { name: hired.fullName || fullName, phone, vehicle: '', licence: '' };
  // Licence and vehicle are empty here, so a namesake without a phone is told apart by the
  // employee number, such as "A (E7)".
  const known = await identified(typed, employeeNumber);
  // A string is the name to use, and is taken without asking again; a haulier's form shows it as a
  // suggestion instead.
  const driver = typeof known === 'string' ? { ...typed, name: known } : known;
  // `handOn` supplies the headers that go with this save, which follows on from the one in HR.
  const saved = await handOn((headers) => saveDriver(driver, { engagement: 'employee', employeeId }, headers));
  // The employee exists in HR even when this save fails, so the failure is reported and the driver
  // is still returned.
  if (!saved.ok) toast(notRegistered(), 'error');
  return driver;
}

/** Registers a haulier, or an employee whom HR gets first. */
export async function openDriverDialog(typedName = ''): Promise<NewDriver | undefined> {
  // Resolves with the form's values once `submit` succeeds. A string from `submit` is the message
  // of a refusal, and nothing has been registered by then.
  const driver = await openFormDialog({
    title: lang('Register driver', 'Sajili dereva'),
    class: 'mf-driver-dialog',
    submitLabel: lang('Continue', 'Endelea'),
    initial: { type: 'third_party', name: typedName, phone: '', vehicle: '', licence: '' },
    async submit(values) {
      const named = { ...values, name: values.name.trim() };
      // Leaves before the namesake check, which for an employee has to wait for the name and phone
      // that HR returns.
      if (named.type === 'employee') return succeed(named);
      const haulier = await identified(named);
      if (typeof haulier === 'string') {
        return lang(
          `Give a name that tells them apart, such as "${haulier}".`,
          `Weka jina linalowatofautisha, kama "${haulier}".`,
        );
      }
      const saved = await saveDriver(haulier);
      // The haulier's details are laid over the typed ones, so a known driver comes back under the
      // registered name. `type` stays from the form, and the code after the dialog needs it to
      // tell the two ways apart.
      return saved.ok ? succeed({ ...named, ...haulier }) : notRegistered();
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
  // The name field is not drawn for an employee, so this is the name the dialog was opened with or
  // one typed before the type was changed.
  if (driver?.type === 'employee') return hireDriver(driver.name);
  if (driver) toast(lang('Driver registered.', 'Dereva amesajiliwa.'));
  return driver;
}
