/*
 * Opens the dialog that creates an audience. Accounts and the type catalogue are loaded first;
 * from them come the platforms, accounts and types offered. The chosen type then decides which
 * detail fields appear, and a change of platform, account or type clears the details that depended
 * on it. On submit the details become a spec, which is posted; types that take an upload continue
 * to the members form.
 */
import { useEffect } from 'preact/hooks';
import { type AdAccount, canAdvertise, platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { type AudienceType, FUNNEL_STAGES } from '#contract/ads-manager/audience.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { accounts, adsData } from '../ads-data.ts';
import { accountOptions } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf, savedText, worded } from '../frame/failures.ts';
import { audienceCatalogue, stages, typeOption } from './audience-data.ts';
import { audienceSpec, type TypeDetails } from './audience-rules.ts';
import { openMembersForm } from './members-form.tsx';

/**
 * The blank state of the type-specific details. It is spread into the form at the start and again
 * whenever platform or type changes, so a detail added to TypeDetails needs its blank value here
 * to be reset.
 */
const NO_DETAILS: TypeDetails = {
  rule: '',
  action: '',
  urlContains: '',
  retentionDays: null,
  sourceId: '',
  videoIds: [],
  country: 'TZ',
  sizePct: 1,
};

const actionNames = vocabulary({
  engaged: ['Engaged in any way', 'Walioitikia kwa njia yoyote'],
  visited: ['Visited', 'Waliotembelea'],
  messaged: ['Sent a message', 'Waliotuma ujumbe'],
  watched_25: ['Watched a quarter', 'Waliotazama robo'],
  watched_50: ['Watched half', 'Waliotazama nusu'],
  watched_95: ['Watched to the end', 'Waliotazama hadi mwisho'],
});

const sourceNames = vocabulary({
  pixel: ['Website tag', 'Tagi ya tovuti'],
  page: ['Page', 'Ukurasa'],
  instagram: ['Instagram account', 'Akaunti ya Instagram'],
  video: ['Videos', 'Video'],
  seed: ['Seed audience', 'Hadhira chanzo'],
});

interface DetailProps {
  type: AudienceType;
  adAccountId: string;
  /**
   * Live form fields, not copies: writing to one of their values changes what will be submitted.
   */
  fields: Fields<TypeDetails>;
}

/**
 * Offers what the chosen account has of one source kind. The account is part of the query, so
 * another account means another set of sources.
 */
function SourceField({
  source,
  adAccountId,
  fields,
}: Omit<DetailProps, 'type'> & { source: NonNullable<AudienceType['source']> }) {
  const sources = adsData.useResource('GET /ads-manager/audiences/sources', { query: { adAccountId } });
  const label = sourceNames.label(source);
  // An empty string stands for "nothing yet", both while loading and when the account has no such
  // source.
  const first = dataOf(sources)?.[source]?.[0]?.id ?? '';

  // Most accounts have one tag, Page or profile.
  useEffect(() => {
    // Fills only an empty field, so a choice made by the user is kept. The field's value is among
    // the dependencies because the form blanks it on a change of account or type, and it must then
    // be filled again. With no source, '' replaces '' and nothing changes.
    fields.sourceId.value ||= first;
  }, [first, fields.sourceId.value]);

  return (
    <Loaded resource={sources}>
      {({ [source]: found = [] }) => {
        // A source kind absent from the answer counts as an empty list, which brings up the hint
        // instead of failing.
        const options = found.map(({ id, name }) => ({ value: id, label: name }));
        const hint = options.length === 0 && lang('This account has none yet.', 'Akaunti hii bado haina.');
        // Videos can be combined, so they go to videoIds as a list; the other kinds are a single
        // choice in sourceId. A seed audience is the one source that may be left out.
        return source === 'video' ? (
          <CheckboxGroupField label={label} hint={hint} options={options} field={fields.videoIds} />
        ) : (
          <SelectField
            label={label}
            hint={hint}
            options={options}
            field={fields.sourceId}
            required={source !== 'seed'}
          />
        );
      }}
    </Loaded>
  );
}

/**
 * Each block depends on what the catalogue says about the type, so one type can show several of
 * them. The source waits for an account, as its query needs the id. The first action is displayed
 * while the field is empty, but is only written to it once picked. Days left blank stay null, with
 * the default shown as placeholder.
 */
function DetailFields({ type, adAccountId, fields }: DetailProps) {
  const { source, actions, urlRule, retention } = type;
  return (
    <>
      {source && adAccountId && <SourceField source={source} adAccountId={adAccountId} fields={fields} />}
      {actions && (
        <SelectField
          label={lang('Who counts', 'Wanaohesabiwa')}
          options={actions.map((value) => ({ value, label: actionNames.label(value) }))}
          value={fields.action.value || (actions[0] ?? '')}
          onChange={(action) => (fields.action.value = action)}
        />
      )}
      {urlRule && (
        <TextField
          label={lang('Page address contains', 'Anwani ya ukurasa ina')}
          placeholder="/asante"
          field={fields.urlContains}
        />
      )}
      {retention && (
        <NumberField
          nullable
          whole
          label={lang('Days in the audience', 'Siku za kubaki kwenye hadhira')}
          placeholder={String(retention.default)}
          hint={`${retention.min}–${retention.max}`}
          field={fields.retentionDays}
        />
      )}
      {source === 'seed' && (
        <>
          <SelectField label={lang('Country', 'Nchi')} options={['TZ', 'KE', 'UG', 'RW']} field={fields.country} />
          <NumberField nullable label={lang('Size', 'Ukubwa')} suffix="%" min={0} max={20} field={fields.sizePct} />
        </>
      )}
    </>
  );
}

export async function openAudienceForm() {
  // Both are read side by side, because the form cannot be built with only one of them. If either
  // is missing, no dialog opens.
  const read = await forDialog(Promise.all([answerOf(accounts().load()), answerOf(audienceCatalogue.load())]));
  if (!read) return;
  const [listed, catalogue] = read;
  if (!listed || !catalogue) return;
  // Accounts that cannot advertise are left out, so a platform having only such accounts does not
  // count as connected.
  const accountsOn = (platform: string) =>
    listed.filter((account: AdAccount) => account.platform === platform && canAdvertise(account));
  // A platform the catalogue does not know has no types; typeOf is then undefined, the type field
  // shows its hint and submit refuses.
  const typesOn = (platform: string) => catalogue.types?.[platform] ?? [];
  const typeOf = (chosen: { platform: string; type: string }) =>
    typesOn(chosen.platform).find(({ type }) => type === chosen.type);
  const connected = PLATFORMS.filter((platform) => accountsOn(platform).length > 0);
  // Keeps one platform to choose when nothing is connected. With no usable account this is
  // ['meta'] and adAccountId starts as '', so the required account field explains what is missing.
  const platforms: string[] = connected.length > 0 ? connected : ['meta'];
  // The starting values for a platform: blank details with its first account and first type. It
  // serves both the opening and a switch of platform, so ids from the previous platform do not
  // linger.
  const startOn = (platform: string) => ({
    ...NO_DETAILS,
    platform,
    adAccountId: accountsOn(platform)[0]?.adAccountId ?? '',
    type: typesOn(platform)[0]?.type ?? '',
  });

  await openFormDialog({
    title: lang('New audience', 'Hadhira mpya'),
    size: 'large',
    initial: { name: '', stage: '', ...startOn(platforms[0] ?? 'meta') },
    // A returned string is a message for the user, and nothing has been posted at that point. The
    // type is looked up again from the submitted values, since it may have changed since opening.
    submit: (values) => {
      const { adAccountId, platform, name, stage } = values;
      const type = typeOf(values);
      if (!type) return lang('Pick an audience type.', 'Chagua aina ya hadhira.');
      // The rule text survives a switch of platform, although its field is shown for meta alone.
      // It is blanked here for the others, so a hidden rule does not reach the spec.
      const spec = audienceSpec(type, { ...values, rule: platform === 'meta' ? values.rule : '' });
      // audienceSpec answers with either a spec or the reason why there is none.
      if (typeof spec === 'string') return spec;
      // Narrows the field's text to a known stage. The "Unstaged" choice is '' and becomes
      // undefined.
      const funnelStage = FUNNEL_STAGES.find((known) => known === stage);
      const body = { adAccountId, platform, kind: type.kind, name: name.trim(), spec, funnelStage };
      return worded(adsData.call('POST /ads-manager/audiences', { body: { ...body, createdBy: 'user' } }));
    },
    // The members form needs the new id, so it opens only if the answer holds one. The typed name
    // is used when the answer has none.
    onSaved: ({ audienceId, name }, values) => {
      toast(savedText());
      // After this dialog has closed.
      if (audienceId && typeOf(values)?.upload)
        setTimeout(() => void openMembersForm({ audienceId, name: name ?? values.name }), 350);
    },
    // The type is worked out at each render, so the detail fields follow the platform and type
    // fields. A change of account clears the source and videos, whose ids belong to the old
    // account; SourceField would otherwise keep the old id, as it fills only an empty field.
    body: ({ fields, values, set }) => {
      const type = typeOf(values);
      const name = platformLabel(values.platform);
      return (
        <>
          <TextField
            label={WORDS.name()}
            field={fields.name}
            required={lang('Give the audience a name.', 'Ipe hadhira jina.')}
          />
          <SelectField
            label={lang('Funnel stage', 'Hatua ya mauzo')}
            options={[{ value: '', label: lang('Unstaged', 'Bila hatua') }, ...stages.options()]}
            field={fields.stage}
          />
          <RadioField
            label={ADS_WORDS.platform()}
            options={platforms.map((value) => ({ value, label: platformLabel(value) }))}
            value={values.platform}
            onChange={(platform) => set({ ...startOn(platform), rule: values.rule })}
          />
          <SelectField
            label={ADS_WORDS.account()}
            placeholder={lang(`No connected ${name} account`, `Hakuna akaunti ya ${name} iliyounganishwa`)}
            required={lang('Select a connected ad account first.', 'Chagua akaunti iliyounganishwa kwanza.')}
            options={accountOptions(values.platform)}
            field={fields.adAccountId}
            onChange={() => set({ sourceId: '', videoIds: [] })}
          />
          <RadioField
            label={WORDS.type()}
            layout="cards"
            hint={
              !type &&
              lang(
                'This platform has no audience types Vexla can build.',
                'Jukwaa hili halina aina za hadhira ambazo Vexla inaweza kuunda.',
              )
            }
            options={typesOn(values.platform).map(typeOption)}
            field={fields.type}
            onChange={() => set({ ...NO_DETAILS, rule: values.rule })}
          />
          {type && <DetailFields type={type} adAccountId={values.adAccountId} fields={fields} />}
          {values.platform === 'meta' && (
            <TextAreaField
              label={lang('Advanced rule (JSON, optional)', 'Kanuni maalum (JSON, si lazima)')}
              rows={2}
              field={fields.rule}
            />
          )}
        </>
      );
    },
  });
}
