/*
 * Lists the pixels and conversion feeds set up for the ad accounts, shows one in a drawer, creates
 * new ones and sends test events. The list is held per client and narrowed by the scope filters on
 * screen. Which kinds can be created depends on the platform of the chosen account, so the form
 * loads the accounts before it opens. A test event goes through a prompt for an optional code, and
 * its message tells a dry run from a real delivery.
 */
import { Plus, Send } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { TrackingObject } from '#contract/ads-manager/automation.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { accounts, adsData, perClient } from '../ads-data.ts';
import { isInView } from '../figures/figure-scope.ts';
import { ScopeFilters } from '../figures/scope-filters.tsx';
import { accountOptions } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf, friendlyError, savedText, worded } from '../frame/failures.ts';
import { DrawerSection, openInfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { statuses } from '../frame/marks.tsx';

const kinds = vocabulary({
  pixel: ['Website pixel', 'Pikseli ya tovuti'],
  capi: ['Server-side conversions', 'Matukio kutoka seva'],
  conversion_action: ['Conversion action', 'Hatua ya mteja'],
  offline: ['Offline conversions', 'Mauzo ya dukani'],
});

/**
 * Kinds that can be created per platform. Order matters, because the first entry is what the form
 * preselects. A platform not listed here falls back to "pixel" in openTrackingForm, which is why
 * the lookup type is partial.
 */
const KINDS_OF: Partial<Record<string, string[]>> = {
  meta: ['pixel', 'capi', 'offline'],
  google: ['conversion_action', 'offline'],
};

/**
 * A function to call at each use, so that View asks for the list of the client now active.
 */
const tracking = perClient(() => adsData.list('GET /ads-manager/tracking', 'tracking?'));

const trackingWord = () => lang('Tracking', 'Ufuatiliaji');
const newTracking = () => lang('New tracking', 'Ufuatiliaji mpya');
/**
 * An empty name falls back to the label of the kind, so the table and the drawer have a title to
 * show.
 */
const nameOf = ({ name, kind }: TrackingObject) => name || kinds.label(kind);
/**
 * A test event needs a Meta pixel or conversions feed that already exists on the platform, which
 * is what externalId stands for. A Meta object of kind "offline", or a pixel without an external
 * id, gets no test action in its row.
 */
const isTestable = ({ platform, kind, externalId }: TrackingObject) =>
  platform === 'meta' && ['pixel', 'capi'].includes(kind) && !!externalId;

/**
 * Asks for a code, posts one sample event for this object and reports the outcome. Cancelling and
 * failing are left to askAndSend, with friendlyError wording the failure.
 */
async function sendTestEvent({ trackingId }: TrackingObject): Promise<void> {
  // A fixed sample purchase of 1000 TZS with the app's public address as its source; none of it
  // comes from real sales.
  const event = {
    eventName: 'Purchase',
    value: 1000,
    currency: 'TZS',
    eventSourceUrl: publicOrigin(),
  };
  await askAndSend({
    question: lang(
      'Test event code from Events Manager (optional)',
      'Namba ya tukio la majaribio kutoka Events Manager (si lazima)',
    ),
    optional: true,
    // The events go in a list even though there is just one. The prompt may be left empty, and an
    // empty code is sent as undefined, not as an empty string.
    request: (code) =>
      adsData.call('POST /ads-manager/tracking/:trackingId/events', {
        params: { trackingId },
        body: { events: [event], testEventCode: code || undefined },
      }),
    // A dry run also counts as a successful request, so it has to be told apart here, or the user
    // would read that the platform got the event. A missing count is reported as 0.
    success: ({ dryRun, received = 0 }) =>
      dryRun
        ? lang(
            'Live publishing is switched off, so the event was not sent.',
            'Uchapishaji umezimwa, kwa hiyo tukio halikutumwa.',
          )
        : lang(`Test sent: the platform received ${received}`, `Jaribio limetumwa: jukwaa limepokea ${received}`),
    failure: friendlyError,
  });
}

/**
 * Falls back where a field may be absent: the creation time when there is no update time, spec
 * when there is no config, and "Not created" when the object has no id on the platform yet.
 */
function openTrackingDrawer(object: TrackingObject) {
  return openInfoDrawer(() => ({
    kind: trackingWord(),
    title: nameOf(object),
    rows: [
      [ADS_WORDS.platform(), platformLabel(object.platform)],
      [WORDS.type(), kinds.label(object.kind)],
      [WORDS.status(), statuses.label(object.status)],
      [lang('CRM linked', 'Imeunganishwa na CRM'), !!object.crmLinked],
      [lang('Live external id', 'Namba kwenye jukwaa'), object.externalId || lang('Not created', 'Haijaundwa')],
      [ADS_WORDS.updated(), stampText(object.updatedAt ?? object.createdAt)],
    ],
    raw: object.config ?? object.spec,
    children: (
      <DrawerSection title={lang('Optimisation use', 'Matumizi katika uboreshaji')}>
        {lang(
          'Campaigns can optimise to this tracking object after it is created and verified on the connected platform.',
          'Kampeni zinaweza kuboreshwa kwa ufuatiliaji huu ukishaundwa na kuthibitishwa kwenye jukwaa.',
        )}
      </DrawerSection>
    ),
  }));
}

async function openTrackingForm(): Promise<void> {
  // The options and the default kind below are read straight from the loaded accounts, without
  // waiting. If loading doesn't give a truthy answer, the form isn't opened.
  if (!(await forDialog(answerOf(accounts().load())))) return;
  // Goes from account id to platform to allowed kinds. A Meta account gives pixel, capi and
  // offline; a Google one conversion_action and offline. An unknown or empty id finds no platform
  // and gives pixel alone.
  const kindsFor = (id: string) =>
    KINDS_OF[accounts().data?.find(({ adAccountId }) => adAccountId === id)?.platform ?? ''] ?? ['pixel'];
  // With no accounts this is an empty string, so the form opens with its "no account" placeholder
  // and the required account field unfilled.
  const first = accountOptions()[0]?.value ?? '';
  void openFormDialog({
    title: newTracking(),
    columns: 1,
    initial: { name: '', adAccountId: first, kind: kindsFor(first)[0] ?? '', crmLinked: false },
    // Changing the account also resets the kind to the first one allowed there. Without that,
    // going from a Meta account with "capi" to a Google one would keep a kind that is no longer
    // among the options. The options themselves are worked out again from the account in the
    // form's current values.
    body: ({ fields, values, set }) => (
      <>
        <TextField field={fields.name} label={WORDS.name()} required />
        <SelectField
          field={fields.adAccountId}
          label={ADS_WORDS.account()}
          required
          placeholder={ADS_WORDS.noAccount()}
          options={accountOptions()}
          onChange={(id) => set({ kind: kindsFor(id)[0] })}
        />
        <SelectField
          field={fields.kind}
          label={WORDS.type()}
          options={kindsFor(values.adAccountId).map((value) => ({ value, label: kinds.label(value) }))}
        />
        <CheckboxField
          field={fields.crmLinked}
          label={lang(
            'Send leads and sales from the CRM as conversions',
            'Tuma wateja watarajiwa na mauzo ya CRM kama matokeo',
          )}
        />
      </>
    ),
    // The form's values already have the shape of the request, so they are passed on as they are.
    // A field added to the form is sent to the server with them.
    submit: (body) => worded(adsData.call('POST /ads-manager/tracking', { body })),
    success: savedText(),
  });
}

export function View() {
  // Refreshes the full per-client list. The scope filter is applied afterwards through partOf, so
  // changing the filters narrows rows already loaded.
  useFresh(tracking());
  return (
    <Screen
      title={trackingWord()}
      controls={<ScopeFilters />}
      mainAction={{ label: newTracking(), icon: Plus, run: openTrackingForm }}
    >
      <RecordList<TrackingObject>
        id="trkList"
        source={partOf(tracking(), (rows) => rows.filter(isInView))}
        rowKey={({ trackingId }) => trackingId}
        search={false}
        columns={[
          textColumn(WORDS.name(), nameOf, {
            strong: true,
            // The id on the platform sits under the name, so an object that exists here but not
            // yet there can be told at a glance.
            detail: ({ externalId }) => externalId || lang('not yet created', 'bado haijaundwa'),
          }),
          textColumn(ADS_WORDS.platform(), ({ platform }) => platformLabel(platform)),
          textColumn(WORDS.type(), ({ kind }) => kinds.label(kind)),
          badgeColumn('CRM', ({ crmLinked }) =>
            crmLinked ? { label: lang('Linked', 'Imeunganishwa'), tone: 'success' } : undefined,
          ),
          badgeColumn(WORDS.status(), ({ status }) => statuses.look(status)),
        ]}
        rowActions={(object) => [
          isTestable(object) && {
            label: lang('Send test event', 'Tuma tukio la majaribio'),
            icon: Send,
            run: () => sendTestEvent(object),
          },
        ]}
        onRowClick={openTrackingDrawer}
        empty={lang('No pixels or conversion feeds yet.', 'Bado hakuna pikseli wala ufuatiliaji wa matokeo.')}
      />
    </Screen>
  );
}
