/*
 * Shows the form that creates a mailbox on the selected hosting service. What is typed before the
 * at sign may be a whole address, so it is split into name and domain while typing, on leaving the
 * field and again on submit. The request runs behind a progress card, and a failure comes back to
 * the form in words. After a success the sheet closes and the service is read again.
 */
import { Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { withProgressCard } from '../frame/progress-card.tsx';
import { openSheet, worded } from '../frame/sheets.ts';
import { loadService } from '../services/hosting.ts';
import { setNotice } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { selectedService, selectedServiceId, serviceDomains, serviceLabel } from './mailboxes.ts';
import { normalizeMailboxLocal } from './new-mailbox-rules.ts';
import { NewPasswordField } from './password-sheet.tsx';

export const createMailboxLabel = () => lang('Create mailbox', 'Unda sanduku');

/**
 * A function, so the texts are worked out each time a card is shown and not once when the module
 * loads.
 */
const progress = () => ({
  icon: Plus,
  working: {
    title: lang('Creating the mailbox', 'Inaunda sanduku'),
    hint: lang('This can take a few seconds.', 'Inaweza kuchukua sekunde chache.'),
  },
  finished: {
    title: lang('The mailbox is ready', 'Sanduku liko tayari'),
    hint: lang('It can receive mail now.', 'Sasa linaweza kupokea barua.'),
  },
});

/**
 * The form's raw values. The quota is null while its field is empty, and localPart may still hold
 * a whole address until addressIn has split it.
 */
interface NewMailboxValues {
  localPart: string;
  domain: string;
  password: string;
  quotaMb: number | null;
  teammate: string;
}

/** A domain typed behind the name goes before the chosen one, if it is offered. */
function addressIn({ localPart: typed, domain: chosen }: NewMailboxValues, domains: string[]) {
  // Without an at sign the domain comes back empty, and the chosen one stays.
  const { localPart, domain } = normalizeMailboxLocal(typed);
  return { localPart, domain: domains.find((offered) => offered.toLowerCase() === domain) ?? (chosen || domain) };
}

/**
 * An emptied quota is sent as 0, which the form describes as no limit. A blank teammate is sent as
 * undefined and not as an empty address.
 */
function create({ localPart, domain, password, quotaMb, teammate }: NewMailboxValues) {
  const body = {
    whmcsServiceId: selectedServiceId.value,
    localPart,
    domain,
    password,
    quotaMb: quotaMb ?? 0,
    assignUserEmail: teammate.trim() || undefined,
  };
  return worded(withProgressCard(progress(), () => mailCall('POST /mail/mailboxes', { body })));
}

function CreateSheet({ onSaved }: { onSaved: () => void }) {
  const service = selectedService();
  // While no domains are listed for the service, its label is the single choice. With neither
  // domains nor a service the list is empty, and the domain starts as an empty string.
  const domains = serviceDomains.value.length > 0 || !service ? serviceDomains.value : [serviceLabel(service)];
  const initial: NewMailboxValues = { localPart: '', domain: domains[0] ?? '', password: '', quotaMb: 0, teammate: '' };
  const form = useForm({
    initial,
    // The address is split again here, since the form may be submitted before the field has lost
    // focus. The split parts come last in the spread and so replace the raw ones.
    submit: (values) => create({ ...values, ...addressIn(values, domains) }),
    onSaved,
  });
  const { fields } = form;

  // Moves a typed domain out of the name field into the domain choice. On blur this is skipped
  // while the form is busy, so the values do not change under a running request.
  const tidyAddress = () => form.set(addressIn(form.values, domains));

  /** Waits while shop.co may yet become shop.co.tz. */
  function followTyping(typed: string) {
    const { domain } = normalizeMailboxLocal(typed);
    const begun = domain ? domains.filter((offered) => offered.toLowerCase().startsWith(domain)) : [];
    if (begun.length === 1 && begun[0]?.toLowerCase() === domain) tidyAddress();
  }

  return (
    <FormDialog
      form={form}
      title={createMailboxLabel()}
      description={service && `${lang('Service', 'Huduma')}: ${serviceLabel(service)}`}
      submitLabel={createMailboxLabel()}
    >
      <TextField
        id="mbLocal"
        label={lang('Name before the @', 'Jina kabla ya @')}
        placeholder="sales"
        field={fields.localPart}
        onBlur={() => form.busy.value || tidyAddress()}
        onChange={followTyping}
        required
      />
      <SelectField
        id="mbDomain"
        label={lang('Domain', 'Kikoa')}
        options={domains.map((value) => ({ value, label: `@${value}` }))}
        field={fields.domain}
      />
      <NewPasswordField id="mbPass" label={lang('Password', 'Nenosiri')} field={fields.password} />
      <NumberField
        id="mbQuota"
        nullable
        label={lang('Size limit', 'Kikomo cha ukubwa')}
        suffix="MB"
        min={0}
        hint={lang('0 for no limit.', '0 kwa bila kikomo.')}
        field={fields.quotaMb}
      />
      <TextField
        id="mbAssign"
        type="email"
        label={lang('Give a teammate access', 'Mpe mwenzako ruhusa')}
        placeholder={`asha@${domains[0] ?? 'example.com'}`}
        hint={lang('Optional. It appears beside their own mailbox.', 'Si lazima. Litaonekana pamoja na sanduku lake.')}
        field={fields.teammate}
      />
    </FormDialog>
  );
}

export async function openCreateSheet(): Promise<void> {
  // The sheet answers true only through onSaved. A dismissed sheet therefore ends here without a
  // notice or a reload.
  const isCreated = await openSheet<true>((close) => <CreateSheet onSaved={() => close(true)} />);
  if (!isCreated || !selectedServiceId.value) return;
  setNotice(lang('Mailbox created.', 'Sanduku limeundwa.'));
  await loadService(selectedServiceId.value);
}
