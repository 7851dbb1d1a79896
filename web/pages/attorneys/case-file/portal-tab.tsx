/*
 * Tells staff what the client sees of a case on the portal and, with the right to write clients,
 * lets them send an invitation. Submitting the form runs invite, which first switches the client's
 * portal on if asked and then requests the invitation. The reply goes to onSaved, which either
 * reports a progress link or shows a magic link to copy. A case with a client and one without take
 * different paths: the first relies on the client's record, the second on a typed name, email and
 * phone.
 */
import { Copy } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { PortalInviteReply } from '#contract/attorneys/case-requests.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { safeLinkUrl } from '#core/outside-text/safe-url.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyLink } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { may } from '../access.ts';
import { tellProgressLink } from '../clients/progress-link.ts';
import { clients, firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { clientLabel, clientsById } from '../labels/record-names.ts';
import type { TabProps } from './case-actions.tsx';

/**
 * Starting values, and the source of the Invitation type. The portal switch starts ticked, and it
 * stays true in the values even on a case that never shows the checkbox, which is why invite also
 * checks for a client.
 */
const BLANK = { enable: true, email: '', phone: '', name: '' };
type Invitation = typeof BLANK;

/** The switch sends the client's own name and kind again, so it needs the stored client. */
async function switchPortalOn(clientId: string): Promise<Result> {
  // A failed load is handed back as it is, so the form reports that failure and no client is
  // written.
  const list = await clients.load();
  if (!list.ok) return list;
  const client = list.data.find((candidate) => candidate.clientId === clientId);
  if (!client) return fail(lang('Client not found.', 'Mteja hajapatikana.'));
  // Already on counts as success without a request, so invite simply carries on to the next step.
  if (client.portalEnabled) return succeed(client);
  // These defaults apply when a key is undefined. A missing displayName falls back to the client's
  // name, and a missing kind to person.
  const { displayName = client.name ?? '', clientKind = 'person', phone = '', email = '', crmContactId = '' } = client;
  // Contacts go through textsToSend while the name and kind are put in the body directly. The
  // clientId in that body ties the POST to the existing client.
  const contacts = textsToSend({ phone, email, crmContactId });
  return firm.call('POST /attorneys/clients', {
    body: { clientId, displayName, clientKind, portalEnabled: true, ...contacts },
    updates: true,
  });
}

async function invite(matter: Matter, typed: Invitation): Promise<Result<PortalInviteReply>> {
  const { matterId, clientId } = matter;
  // Undefined means the switch was not wanted or the case has no client; a Result means it was
  // tried. The two must stay apart, because just a failed attempt may stop the invitation.
  const switched = typed.enable && clientId ? await switchPortalOn(clientId) : undefined;
  if (switched && !switched.ok) return switched;
  // Runs after the switch has succeeded or been skipped. If this request fails, nothing here turns
  // the portal off again. The counterparty id is the first one that isn't blank: the CRM contact,
  // then the client, then one made from the matter, so matter m7 with neither gives "portal-m7".
  // Without a typed name the matter's title stands in.
  return firm.call('POST /attorneys/matters/:matterId/portal-invite', {
    params: { matterId },
    body: {
      ...textsToSend({ email: typed.email, phone: typed.phone }),
      counterpartyName: typed.name.trim() || matter.title,
      counterpartyId: matter.crmContactId || clientId || `portal-${matterId}`,
      branchId: matter.branchId || 'main',
      sendProgressLink: Boolean(clientId),
    },
  });
}

function InvitationForm({ matter }: { matter: Matter }) {
  const [magicLink, setMagicLink] = useState<string>();
  const form = useForm({
    initial: BLANK,
    submit: (typed) => invite(matter, typed),
    failure: firmFailure(),
    // Picks one of three endings: a progress link is passed to tellProgressLink, a usable magic
    // link is shown for copying, and otherwise a plain message confirms the invite.
    onSaved({ progressLink, portalInvite }) {
      // The reply may carry the magic link at the top of portalInvite or inside its link object;
      // the first one that isn't blank is taken.
      const told = portalInvite?.magicLinkUrl || portalInvite?.link?.magicLinkUrl;
      // A progress link takes precedence, so no magic link is shown beside it. URL.parse gives
      // null for text it can't read instead of throwing, and the public origin as base makes a
      // path such as /portal/abc a full address. The result still has to pass safeLinkUrl before
      // it is shown.
      const link = progressLink || !told ? undefined : safeLinkUrl(URL.parse(told, publicOrigin())?.href);
      // Set on each save, also to undefined, so a link from an earlier invitation doesn't stay on
      // screen after a new one.
      setMagicLink(link);
      if (progressLink) tellProgressLink(progressLink);
      else if (link)
        toast(lang('Portal invite created — copy the magic link below', 'Mwaliko umeundwa — nakili kiungo hapa chini'));
      else toast(lang('Portal invite created', 'Mwaliko umeundwa'));
    },
  });
  // Passed as a function so that the guard reads the form's state when it asks, not the value from
  // this render.
  useUnsavedGuard(() => form.dirty.value);
  const { fields } = form;
  // Undefined both when the case has no client and when the client isn't in the loaded records. In
  // the second case the portal checkbox still appears, and switchPortalOn settles the matter by
  // looking at the list it loads itself.
  const client = clientsById.value.get(matter.clientId ?? '');
  const description = matter.clientId
    ? lang(
        'The client is sent a one-time link, to the phone and email on their record only.',
        'Mteja atatumiwa kiungo cha mara moja, kwa simu na barua pepe zilizo kwenye rekodi yake pekee.',
      )
    : lang(
        'This case has no client, so you get a link to pass on yourself.',
        'Shauri hili halina mteja, hivyo utapata kiungo cha kukituma mwenyewe.',
      );

  // The typed contact fields and the portal checkbox never appear together: the first need a case
  // without a client, the second a case with one. When the client's portal is already on, neither
  // shows and the form is just its button.
  return (
    <Card title={lang('Invite to the client portal', 'Alika kwenye portal ya mteja')} description={description}>
      <Form
        form={form}
        columns={3}
        footer={
          <Row>
            <SubmitButton of={form}>{lang('Send invite', 'Tuma mwaliko')}</SubmitButton>
          </Row>
        }
      >
        {!matter.clientId && (
          <>
            <TextField field={fields.name} label={WORDS.name()} />
            <TextField type="email" field={fields.email} label={WORDS.email()} />
            <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
          </>
        )}
        {matter.clientId && !client?.portalEnabled && (
          <CheckboxField
            wide
            field={fields.enable}
            label={lang('Switch the portal on for this client', 'Washa portal kwa mteja huyu')}
          />
        )}
      </Form>
      {magicLink && (
        <>
          <TextField
            readOnly
            id="attPortalMagicUrlOut"
            value={magicLink}
            label={lang('Magic link', 'Kiungo cha kuingia')}
          />
          <Row>
            <Button
              icon={Copy}
              onClick={() =>
                copyLink(magicLink, lang('Customer portal link copied', 'Kiungo cha portal ya mteja kimenakiliwa'))
              }
            >
              {lang('Copy link', 'Nakili kiungo')}
            </Button>
          </Row>
        </>
      )}
    </Card>
  );
}

export function PortalTab({ pack }: TabProps) {
  const { detail, documents = [], activities = [] } = pack;
  // Without a known client the portal row has no value instead of saying no, and the phone and
  // email rows are left out.
  const client = clientsById.value.get(detail.clientId ?? '');
  // Counts the records marked as visible to the client; a record without the mark is not counted.
  // Two marked documents out of five give 2.
  const published = (records: { clientVisible?: boolean }[]) => records.filter((record) => record.clientVisible).length;
  return (
    <>
      <Card title={lang('What the client sees', 'Anachoona mteja')}>
        <Facts
          facts={[
            { label: lang('Client', 'Mteja'), value: clientLabel(detail.clientId) },
            {
              label: lang('Portal switched on', 'Portal imewashwa'),
              value: client && (client.portalEnabled ? WORDS.yes() : WORDS.no()),
            },
            Boolean(client) && { label: WORDS.phone(), value: formatPhone(client?.phone) },
            Boolean(client) && { label: WORDS.email(), value: client?.email },
            { label: lang('Published documents', 'Nyaraka zilizochapishwa'), value: published(documents) },
            { label: lang('Published activities', 'Shughuli zilizochapishwa'), value: published(activities) },
          ]}
        />
      </Card>
      {may('clients.write') && <InvitationForm matter={detail} />}
    </>
  );
}
