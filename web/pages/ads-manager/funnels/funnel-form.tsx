/*
 * Shows the dialog for a new funnel and sends it as a draft. Platform, account, campaign and
 * left-out audience hang together: changing one resets those that depend on it. The stage sources
 * come from the audience catalogue, and the same rule picks the source that a row shows and the
 * one that is sent. `openFunnelForm` is the way in, because the form's first values need the
 * accounts already loaded.
 */
import { platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { accounts, adsData, campaigns } from '../ads-data.ts';
import { audienceCatalogue, audiences } from '../audiences/audience-data.ts';
import { accountOptions } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf, savedText, worded } from '../frame/failures.ts';
import { sourceAt, sourceLabel, stageName, type StageRow, stagesOf } from './funnel-rules.ts';

/**
 * An empty `poolSource` means not chosen yet. `sourceAt` then takes the platform's source at the
 * row's place, so three new rows show its first, second and third source, if it has that many.
 */
const newStage = (): StageRow => ({ name: '', poolSource: '', poolTarget: 100, retentionDays: 30 });
/**
 * The values that belong to one platform, set together. The first account offered is taken, or
 * none, and the campaign and audience are emptied because they belong to the account before.
 */
const accountOn = (platform: string) => ({
  platform,
  adAccountId: accountOptions(platform)[0]?.value ?? '',
  campaignId: '',
  excludedId: '',
});

/**
 * Empty while the catalogue is not loaded, or when it has no sources for the platform.
 */
const sourcesOn = (platform: string) =>
  (audienceCatalogue.data?.funnelSources?.[platform] ?? []).map((source) => {
    // The catalogue may list a source as a bare key or with its own label. Both take one shape
    // here, and a source without a label gets the one from `sourceLabel`.
    const { value, label } = typeof source === 'string' ? { value: source, label: '' } : source;
    return { value, label: label || sourceLabel(value) };
  });
/**
 * Only the keys, in the catalogue's order. `sourceAt` relies on that order when it falls back to a
 * stage's place.
 */
const sourceKeysOn = (platform: string) => sourcesOn(platform).map(({ value }) => value);

/**
 * The select shows what `sourceAt` makes of the stored source, not the stored source itself. After
 * a change of platform a row may still store a key that the new platform lacks; it then shows the
 * fallback, which is also what `stagesOf` sends if nobody touches the row.
 */
function StageRows({ field, platform }: { field: Field<StageRow[]>; platform: string }) {
  const [name, moves, size, days] = [
    lang('Stage name', 'Jina la hatua'),
    lang('Moves on when they', 'Husonga mbele ikiwa'),
    lang('Pool size to advance', 'Watu wa kusonga mbele'),
    lang('Keep people (days)', 'Wabaki (siku)'),
  ];
  const converted = lang('Who counts as converted', 'Nani amekamilisha');
  // Worked out from the current rows, so the wording for conversion moves along when a stage is
  // added or removed. With three rows it is index 2.
  const isLast = (index: number) => index === field.value.length - 1;
  return (
    <RowsField
      field={field}
      label={lang('Stages', 'Hatua')}
      wide
      minRows={2}
      maxRows={5}
      newRow={newStage}
      addLabel={lang('Add stage', 'Ongeza hatua')}
      columns={[
        {
          header: name,
          cell: (row, _, index) => <TextField field={row.name} aria-label={name} placeholder={stageName(index)} />,
        },
        {
          header: moves,
          wideOnPhones: true,
          cell: (row, stage, index) => (
            <SelectField
              aria-label={isLast(index) ? converted : moves}
              hint={isLast(index) && converted}
              value={sourceAt(sourceKeysOn(platform), stage.poolSource, index)}
              onChange={(source) => (row.poolSource.value = source)}
              options={sourcesOn(platform)}
            />
          ),
        },
        {
          header: size,
          width: '9rem',
          cell: (row) => <NumberField field={row.poolTarget} nullable whole aria-label={size} />,
        },
        {
          header: days,
          width: '9rem',
          cell: (row) => <NumberField field={row.retentionDays} nullable whole aria-label={days} />,
        },
      ]}
    />
  );
}

function FunnelForm({ close }: { close: () => void }) {
  const form = useForm({
    initial: {
      name: '',
      ...accountOn(accounts().data?.[0]?.platform ?? 'meta'),
      stages: [newStage(), newStage(), newStage()],
      isLooped: false,
      maxFrequency: 3,
    },
    submit({ name, platform, adAccountId, campaignId, stages, isLooped, maxFrequency, excludedId }) {
      // Without the loop nothing about it is sent, even if its fields were filled in before the
      // box was unticked. An emptied limit falls back to 3, and no chosen audience gives
      // `undefined` instead of a list with an empty id.
      const loop = isLooped
        ? { enabled: true, maxFrequency: maxFrequency || 3, excludeAudienceIds: excludedId ? [excludedId] : undefined }
        : undefined;
      // The stages are resolved against the platform chosen at the time of saving, so a row never
      // touched still gets a source.
      const body = {
        name: name.trim(),
        platform,
        adAccountId,
        campaignId: campaignId || undefined,
        stages: stagesOf(stages, sourceKeysOn(platform)),
        loop,
      };
      return worded(
        adsData.call('POST /ads-manager/pipelines', { body: { ...body, status: 'draft', createdBy: 'user' } }),
      );
    },
    onSaved() {
      toast(savedText());
      close();
    },
  });
  const { fields, values } = form;
  const platform = platformLabel(values.platform);
  const none = { value: '', label: lang('None', 'Hakuna') };
  // Narrows campaigns and audiences alike to the chosen account. An entry without an account does
  // not match, as the form's value is a string.
  const isOfAccount = ({ adAccountId }: { adAccountId?: string }) => adAccountId === values.adAccountId;
  // Saving waits for the catalogue: until it is there, `sourceKeysOn` gives an empty list and the
  // stages would go out with an empty source.
  return (
    <FormDialog
      form={form}
      size="large"
      title={lang('New funnel', 'Mfumo mpya wa mauzo')}
      submitDisabled={!audienceCatalogue.data}
    >
      <TextField
        field={fields.name}
        label={WORDS.name()}
        required={lang('Give the funnel a name.', 'Upe mfumo jina.')}
      />
      <SelectField
        field={fields.platform}
        label={ADS_WORDS.platform()}
        options={PLATFORMS.map((value) => ({ value, label: platformLabel(value) }))}
        onChange={(chosen) => form.set(accountOn(chosen))}
      />
      <SelectField
        field={fields.adAccountId}
        label={ADS_WORDS.account()}
        placeholder={ADS_WORDS.noAccount()}
        options={accountOptions(values.platform)}
        required={lang(
          `Connect a ${platform} ad account first.`,
          `Unganisha akaunti ya matangazo ya ${platform} kwanza.`,
        )}
        onChange={() => form.set({ campaignId: '', excludedId: '' })}
      />
      <SelectField
        field={fields.campaignId}
        label={ADS_WORDS.campaign()}
        options={[
          none,
          ...(campaigns().data ?? [])
            .filter(isOfAccount)
            .map(({ campaignId, name }) => ({ value: campaignId, label: name })),
        ]}
      />
      <Loaded resource={audienceCatalogue}>
        {() => <StageRows field={fields.stages} platform={values.platform} />}
      </Loaded>
      <FieldSet legend={lang('Loop', 'Mzunguko')}>
        <CheckboxField field={fields.isLooped} wide label={lang('Recycle non-converters', 'Rudisha wasiokamilisha')} />
        {values.isLooped && (
          <>
            <NumberField field={fields.maxFrequency} whole min={0} label={lang('At most (times)', 'Isizidi (mara)')} />
            <SelectField
              field={fields.excludedId}
              label={lang('Leave out', 'Usijumuishe')}
              options={[
                none,
                ...(audiences().data ?? [])
                  .filter(isOfAccount)
                  .map(({ audienceId, name }) => ({ value: audienceId, label: name })),
              ]}
            />
          </>
        )}
      </FieldSet>
    </FormDialog>
  );
}

/**
 * The form reads its starting platform and account from the loaded accounts. Opened before them,
 * it would start on 'meta' with no account. If loading gives nothing, no dialog opens.
 */
export async function openFunnelForm(): Promise<void> {
  if (!(await forDialog(answerOf(accounts().load())))) return;
  void openDialog((close) => <FunnelForm close={() => close()} />);
}
