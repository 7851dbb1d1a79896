/*
 * Turns a name typed into a form's picker into something that form can use, adding the thing
 * behind it where there is one to add. A vehicle goes straight to the fleet register, a
 * transporter or operator is only asked for in a dialog, and a tank, vendor or customer is posted
 * to the company's data through quickCreate. What comes back differs: the plate as text, the label
 * of a new tank or vendor, but the whole option for a customer. A caller must therefore not treat
 * the results alike, nor expect an id for a tank or vendor.
 */
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { plainNumber } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { ensureVehicle, SOURCE_MODULE, tankName } from '../fleet/fleet-register.ts';
import { fuelTypes } from '../frame/terms.ts';
import { customerOption } from './picker-lists.ts';

type Tank = RecordOf<'fuel_tank'>;

/**
 * For the dialogs whose endpoint has already mapped the reply to an option, so that pick has
 * nothing left to choose.
 */
const asItIs = (option: Option) => option;

/** The plate is taken whether or not the fleet accepts it. */
export async function registerVehicle(typed: string): Promise<string> {
  // The answer decides only about the toast. Awaiting it means the plate is handed back after the
  // attempt has ended, so the form does not run ahead of the register.
  if (await ensureVehicle(typed)) toast(lang('Vehicle registered in Tarvolt.', 'Gari limesajiliwa kwenye Tarvolt.'));
  return typed.trim();
}

/** Nothing is stored: the person exists once a saved record names them. */
function askName(typed: string, words: { title: string; missing: string; ready: string }) {
  return openFormDialog({
    title: words.title,
    size: 'small',
    initial: { name: typed, phone: '' },
    // The result is the trimmed name, wrapped as a success without any request, so this step has
    // no server failure to report.
    submit: async ({ name }) => succeed(name.trim()),
    success: words.ready,
    body: ({ fields }) => (
      <>
        <TextField autoFocus label={WORDS.name()} field={fields.name} required={words.missing} />
        <TextField type="tel" label={WORDS.phone()} field={fields.phone} />
      </>
    ),
  });
}

export const nameTransporter = (typed: string) =>
  askName(typed, {
    title: lang('New transporter', 'Msafirishaji mpya'),
    missing: lang('Transporter name is required.', 'Jina la msafirishaji linahitajika.'),
    ready: lang('Transporter ready to use.', 'Msafirishaji yuko tayari kutumika.'),
  });

export const nameOperator = (typed: string) =>
  askName(typed, {
    title: lang('New operator', 'Opereta mpya'),
    missing: lang('Operator name is required.', 'Jina la opereta linahitajika.'),
    ready: lang('Operator ready to use.', 'Opereta yuko tayari kutumika.'),
  });

/**
 * Undefined when quickCreate yields no option. Otherwise the tank's label is returned and its id
 * is dropped, so the calling form refers to the tank by name.
 */
export async function createTank(typed: string): Promise<string | undefined> {
  const create = quickCreate({
    title: lang('New fuel tank', 'Tanki jipya'),
    fields: [
      { name: 'name', label: lang('Tank name', 'Jina la tanki'), required: true },
      { name: 'fuelType', label: lang('Fuel type', 'Aina ya mafuta'), type: 'select', options: fuelTypes.options() },
      { name: 'capacityLitres', label: lang('Capacity (L)', 'Ujazo (L)'), type: 'number' },
      { name: 'balanceLitres', label: lang('Opening balance (L)', 'Salio la kuanzia (L)'), type: 'number' },
    ],
    endpoint({ name, fuelType, capacityLitres, balanceLitres }) {
      // A capacity that gives no number counts as 0, and the test below sends only what is above
      // 0. So 5000 is sent, while 0, a negative figure or a blank leaves the key out of the body.
      const capacity = plainNumber(capacityLitres) ?? 0;
      // Spreading false or an empty string adds no key. The balance is tested as text, not as a
      // number, so a typed 0 is still sent as an opening balance of 0, while a blank field sends
      // none.
      const litres = {
        ...(capacity > 0 && { capacityLitres: capacity }),
        ...(balanceLitres.trim() && { balanceLitres: plainNumber(balanceLitres) ?? 0 }),
      };
      const body = { name: name.trim(), fuelType, sourceModule: SOURCE_MODULE, ...litres };
      return companyData.call('POST /tarvolt360/fuel-tanks', { body });
    },
    // The reply may hold the tank under `tank` or be the tank itself; both forms end in the same
    // option.
    pick(reply: Tank & { tank?: Tank }) {
      const tank = reply.tank ?? reply;
      return { value: tank.tankId, label: tankName(tank) };
    },
  });
  return (await create(typed))?.label;
}

/**
 * Like createTank, this gives back the label alone, or undefined when no option came of it. The
 * supplier book's invalidate is passed as reload, because the book may hold a list from before the
 * new vendor.
 */
export async function createVendor(typed: string): Promise<string | undefined> {
  const create = quickCreate({
    title: lang('New vendor / station', 'Muuzaji / kituo kipya'),
    fields: [
      { name: 'displayName', label: WORDS.name(), required: true },
      { name: 'phone', label: WORDS.phone(), type: 'tel' },
      { name: 'city', label: lang('City / location', 'Jiji / eneo') },
      { name: 'address', label: WORDS.address() },
    ],
    async endpoint({ displayName, ...optional }) {
      // Optional fields that are blank or only spaces are left out rather than sent empty. With a
      // phone of two spaces and a city filled in, only the city reaches the body. The trim serves
      // the test alone, so a kept value goes out as typed.
      const given = Object.fromEntries(Object.entries(optional).filter(([, text]) => text.trim()));
      const body = { displayName: displayName.trim(), ...given, createdByUserId: actingUserId() || 'system' };
      return mapResult(await companyData.call('POST /accounting/vendors', { body }), (reply): Option => {
        // The reply may be wrapped in `vendor` or bare, and may name its fields in two ways. The
        // id is vendorId, else id, else empty text. The label is the stored displayName, else
        // name, else the trimmed name that was sent, so the picker has something to show.
        const { vendorId, id = '', displayName: stored, name = body.displayName } = reply.vendor ?? reply;
        return { value: vendorId ?? id, label: stored ?? name };
      });
    },
    pick: asItIs,
    reload: suppliers.invalidate,
  });
  return (await create(typed))?.label;
}

/**
 * Resolves to the option itself, unlike createTank and createVendor, so the caller keeps the
 * customer's value as well as the label.
 */
export function createCustomer(typed: string): Promise<Option | undefined> {
  return quickCreate({
    title: lang('New customer', 'Mteja mpya'),
    fields: [
      { name: 'name', label: lang('Customer name', 'Jina la mteja'), required: true },
      { name: 'phone', label: WORDS.phone(), type: 'tel' },
    ],
    async endpoint({ name, phone }) {
      const body = { name: name.trim(), displayName: name.trim(), phone: phone.trim() };
      // The typed name is spread first and the reply after it, so a name in the reply wins and the
      // typed one only fills a gap.
      return mapResult(await companyData.call('POST /accounting/customers', { body }), (reply) =>
        customerOption({ name: body.name, ...(reply.customer ?? reply) }),
      );
    },
    pick: asItIs,
  })(typed);
}
