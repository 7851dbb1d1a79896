/*
 * Lets an administrator set up the WHMCS connection and shows an install kit built from the same
 * form. Saved settings appear as a summary until somebody chooses to edit; others get the summary
 * alone, or a notice if nothing is saved. Lists are edited as text and split again on saving.
 * Secrets start blank, so a freshly typed or generated inbound secret exists only in the form
 * values. Resets after a save or reload therefore carry it over, which keeps it available to the
 * install kit.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { Id } from '#contract/hosting/billing.ts';
import type { Connection } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { actingUserId, actor, tenantId } from '#core/session/session-store.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { Form } from '#ui/form/form.tsx';
import { PasswordField, TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { tell } from '../frame/act.ts';
import { connectionStatus, connector } from '../frame/connector.ts';
import { randomText, splitList } from '../frame/rules.ts';
import { ConnectionSummary } from './connection-summary.tsx';
import { InstallKitCard } from './install-kit.tsx';

/**
 * Leaves out I, O, l, 0 and 1, which are easily mistaken for one another when a secret is copied
 * by hand.
 */
const SECRET_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789-_';

/**
 * Flattens a connection into text fields: group ids 3 and 7 become "3,7", while sources and IP
 * ranges go one to a line. The base URL is filtered out of the sources because it has its own
 * field. API credentials and the access key are blank whatever is saved; the inbound secret is
 * whatever the caller passes. With nothing saved, the fields come out blank.
 */
function valuesOf(saved: Connection = {}, inboundSharedSecret = '') {
  const {
    baseUrl = '',
    defaultCurrencyCode = '',
    inventoryPublishDefaultCategory = '',
    allowedSourceUrls = [],
    inboundAllowedIpCidrs = [],
  } = saved;
  return {
    baseUrl,
    defaultCurrencyCode,
    inventoryPublishDefaultCategory,
    apiIdentifier: '',
    apiSecret: '',
    accessKey: '',
    inboundSharedSecret,
    tinCustomFieldId: String(saved.tinCustomFieldId ?? ''),
    groups: saved.orderProductGroupIds?.join(',') ?? '',
    hidden: saved.hiddenProductIds?.join(',') ?? '',
    sources: allowedSourceUrls.filter((source) => source !== baseUrl).join('\n'),
    ranges: inboundAllowedIpCidrs.join('\n'),
  };
}

/** Secrets are never read back. */
function storedValues({ connection }: { connection?: Connection | undefined }) {
  // The underscored names exist only to take the four secrets out of the rest, so their blanks are
  // not presented as stored values.
  const {
    apiIdentifier: _id,
    apiSecret: _secret,
    accessKey: _key,
    inboundSharedSecret: _inbound,
    ...values
  } = valuesOf(connection);
  return values;
}

/**
 * Lists the product groups WHMCS reports and adds one to the text field on a click. It is mounted
 * only after somebody asks for the groups, so the request waits until then.
 */
function GroupHints({ field }: { field: Field<string> }) {
  const groups = connector.useList('GET /whmcs-connector/product-groups', 'groups?');
  // The id is made a string because a Set treats 7 and "7" as different. With "3,7" in the field,
  // clicking group 7 changes nothing and clicking group 9 gives "3,7,9".
  const add = (id: Id) => (field.value = [...new Set([...splitList(field.value, ','), String(id)])].join(','));
  return (
    <Loaded resource={groups} failed={lang('Could not load groups', 'Imeshindwa kupakia makundi')}>
      {(list) => (
        <Stack gap="small">
          <Row>
            {list.length === 0 && lang('No product groups returned by WHMCS.', 'WHMCS haina makundi ya bidhaa.')}
            {list.map(({ groupId, productCount, sampleNames = [] }) => (
              <Button key={groupId} size="small" title={sampleNames.join(', ')} onClick={() => add(groupId)}>
                {lang(
                  `Group ${groupId} · ${counted(productCount, 'product')}`,
                  `Kundi ${groupId} · bidhaa ${productCount}`,
                )}
              </Button>
            ))}
          </Row>
          {/* A group has no name here, so what it sells tells it apart. */}
          {list.map(({ groupId, sampleNames = [] }) => (
            <Text key={groupId} size="small" tone="neutral">
              {`${lang('Group', 'Kundi')} ${groupId}: ${sampleNames.join(', ')}`}
            </Text>
          ))}
        </Stack>
      )}
    </Loaded>
  );
}

interface ConnectionFieldsProps {
  form: FormState<ReturnType<typeof valuesOf>>;
  saved: Connection | undefined;
}

function ConnectionFields({ form, saved }: ConnectionFieldsProps) {
  const { fields } = form;
  // Set to true by the button and not turned back here, so the hints stay open while these fields
  // are mounted.
  const showsGroups = useSignal(false);
  // A stored secret cannot be shown, so this hint is how the user learns that one exists and that
  // a blank field keeps it.
  const kept = (isStored?: boolean) =>
    isStored ? lang('Stored. Leave blank to keep it.', 'Imehifadhiwa. Acha wazi ibaki.') : undefined;

  // Changes only the form: the secret is not stored until the connection is saved, which the
  // message points out. The install kit reads the form values, so it takes up the new secret
  // straight away.
  function generateInboundSecret() {
    form.set({ inboundSharedSecret: randomText(SECRET_LETTERS, 48) });
    tell(
      lang(
        'A new inbound hook secret was generated in the form. Save the connection to store it in Vexla.',
        'Siri mpya imetengenezwa. Hifadhi muunganisho ili ihifadhiwe.',
      ),
    );
  }

  return (
    <>
      <TextField field={fields.baseUrl} label={lang('WHMCS base URL', 'Anwani ya WHMCS')} required />
      <PasswordField
        field={fields.apiIdentifier}
        label={lang('API identifier', 'Kitambulisho cha API')}
        autoComplete="off"
        hint={kept(saved?.hasApiIdentifier)}
      />
      <PasswordField
        field={fields.apiSecret}
        label={lang('API secret', 'Siri ya API')}
        autoComplete="new-password"
        hint={kept(saved?.hasApiSecret)}
      />
      <PasswordField field={fields.accessKey} label={lang('Access key', 'Ufunguo wa kuingia')} autoComplete="off" />
      <PasswordField
        field={fields.inboundSharedSecret}
        label={lang('Inbound hook secret', 'Siri ya matukio')}
        autoComplete="off"
        hint={kept(saved?.hasInboundSharedSecret)}
        labelAction={
          <Button variant="link" size="small" onClick={generateInboundSecret}>
            {lang('Generate', 'Tengeneza')}
          </Button>
        }
      />
      <TextField field={fields.defaultCurrencyCode} label={WORDS.currency()} placeholder="TZS" />
      <TextField field={fields.inventoryPublishDefaultCategory} label={lang('Inventory category', 'Kundi la stoki')} />
      <TextField field={fields.tinCustomFieldId} label={lang('TIN custom field ID', 'Namba ya sehemu ya TIN')} />
      <TextField
        field={fields.groups}
        label={lang('Product groups for orders', 'Makundi ya bidhaa za oda')}
        labelAction={
          <Button variant="link" size="small" onClick={() => (showsGroups.value = true)}>
            {lang('Show groups', 'Onyesha makundi')}
          </Button>
        }
      />
      <TextField field={fields.hidden} label={lang('Hidden product IDs', 'Namba za bidhaa zilizofichwa')} />
      {showsGroups.value && <GroupHints field={fields.groups} />}
      <TextAreaField
        field={fields.sources}
        label={lang('Further source addresses, one a line', 'Anwani nyingine za chanzo, moja kwa mstari')}
        rows={2}
      />
      <TextAreaField
        field={fields.ranges}
        label={lang('Allowed IP ranges, one a line', 'Safu za IP zinazoruhusiwa, moja kwa mstari')}
        rows={2}
      />
    </>
  );
}

export function ConnectionForm({ saved }: { saved: Connection | undefined }) {
  // Matters only once a connection is saved; without one the form shows regardless.
  const isEdited = useSignal(false);
  const form = useForm({
    initial: valuesOf(saved),
    record: saved && editedSettings(connectionStatus, { connection: saved }, storedValues),
    // The four list fields are taken out and sent as arrays under their own names; the remaining
    // values go as typed, blank secrets included.
    submit({ groups, hidden, sources, ranges, ...typed }) {
      const body = {
        ...typed,
        orderProductGroupIds: splitList(groups, ','),
        hiddenProductIds: splitList(hidden, ','),
        additionalAllowedSourceUrls: splitList(sources, '\n'),
        inboundAllowedIpCidrs: splitList(ranges, '\n'),
        updatedByUserId: actingUserId(),
      };
      return worded(
        connector.call('PUT /whmcs-connector/connection', { body }),
        lang('Failed to save WHMCS connection', 'Imeshindwa kuhifadhi muunganisho'),
      );
    },
    staysOpen: false,
    // The reply does not fill in secrets, so the inbound secret is carried over from the submitted
    // values for the install kit. The other secrets go blank again.
    onSaved(connection, values) {
      form.reset(valuesOf(connection, values.inboundSharedSecret));
      isEdited.value = false;
      tell(lang('WHMCS connection saved.', 'Muunganisho wa WHMCS umehifadhiwa.'));
    },
  });
  const { values } = form;
  // A colleague may have saved other settings since this form was filled.
  useEffect(() => {
    // Unsaved edits win: a newly loaded connection refills the form only while it is untouched.
    // The inbound secret is passed along, because a reset without it would blank the one the kit
    // is showing.
    if (!form.dirty.value) form.reset(valuesOf(saved, form.values.inboundSharedSecret));
  }, [saved]);
  // While the field is empty the kit falls back to the saved address.
  const baseUrl = values.baseUrl || (saved?.baseUrl ?? '');
  // Built from the current form values, so the kit follows edits before they are saved. The base
  // URL comes first among the sources, and the Set removes it if it was also typed as a further
  // source.
  const kit = {
    endpoint: `${publicOrigin()}/api/whmcs-connector/inbound`,
    tenantId: tenantId(),
    baseUrl,
    inboundSecret: values.inboundSharedSecret,
    allowedSourceUrls: [...new Set(splitList(`${baseUrl}\n${values.sources}`, '\n'))],
    allowedIps: splitList(values.ranges, '\n'),
  };

  // Unlike the other resets, this one passes no inbound secret, so a generated one that was not
  // saved is dropped as well.
  function cancel() {
    form.reset(valuesOf(saved));
    isEdited.value = false;
  }

  // Placed after the hooks, which must run in the same order on every render even if the actor's
  // role changes. Without onEdit the summary offers this form no way into editing.
  if (!isAdministrator(actor.value)) return saved ? <ConnectionSummary saved={saved} /> : <AdministratorSetsUp />;
  // Cancel appears only with a saved connection, since otherwise there is no summary to return to.
  // The install kit stays below in both states.
  return (
    <>
      {saved && !isEdited.value ? (
        <ConnectionSummary saved={saved} onEdit={() => (isEdited.value = true)} />
      ) : (
        <Card title={lang('Connection', 'Muunganisho')}>
          <Form form={form} columns={2} actions={saved && <Button onClick={cancel}>{WORDS.cancel()}</Button>}>
            <ConnectionFields form={form} saved={saved} />
          </Form>
        </Card>
      )}
      <InstallKitCard kit={kit} hasSavedSecret={Boolean(saved?.hasInboundSharedSecret)} />
    </>
  );
}
