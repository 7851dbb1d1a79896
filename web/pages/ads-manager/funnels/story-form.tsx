/*
 * Opens the form for a story told in several videos on Meta and saves it as drafts. The chosen
 * account decides the currency and which videos are offered, so changing it can reset the budget
 * and empty some steps. Words for the steps are typed or written by AI, one video after another,
 * and are merged so that typing in the meantime survives. `saveStory` then turns the form's values
 * into the request.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { isVideo, mediaLabel } from '#contract/ads-manager/media.ts';
import { currencyCode } from '#contract/money.ts';
import { lang, language } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accounts, adsData } from '../ads-data.ts';
import { accountOf } from '../campaigns/campaign-columns.tsx';
import { accountOptions, isFor } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf, worded } from '../frame/failures.ts';
import { mediaLibrary } from '../media/media-library.ts';
import { thresholdText, withWords } from './funnel-rules.ts';

const storyWord = () => lang('Video story', 'Hadithi ya video');
const newStep = () => ({ mediaId: '', headline: '', primaryText: '' });

const currencyOf = (adAccountId: string) => currencyCode(accountOf({ adAccountId })?.currency);

/**
 * Looks the video up in the library and tests it against the account's client. An id that is not
 * found is tested as an empty object.
 */
const isVideoFor = (adAccountId: string, { mediaId }: { mediaId: string }) =>
  isFor(accountOf({ adAccountId })?.clientId, mediaLibrary().data?.find((media) => media.mediaId === mediaId) ?? {});

/**
 * The default account is read at the moment of the call, so the accounts must be loaded by then.
 * `currency` is stored along with the account so that a later change can be noticed. Two steps
 * match the least number of rows that the list allows.
 */
const firstValues = (adAccountId = accountOptions('meta')[0]?.value ?? '') => ({
  name: '',
  adAccountId,
  currency: currencyOf(adAccountId),
  budgetTzs: 0,
  country: 'TZ',
  url: '',
  threshold: 50,
  retentionDays: 30,
  steps: [newStep(), newStep()],
});

type Story = ReturnType<typeof firstValues>;

/**
 * The brief tells the AI where the video stands in the story. With no name typed and no company
 * name, the second of three videos gives "Our business. This is part 2 of 3 of a story told in
 * order." `place` counts from 1.
 */
function composeStep({ name, url }: Story, mediaId: string, place: number, count: number) {
  const part = lang(
    `This is part ${place} of ${count} of a story told in order.`,
    `Hii ni sehemu ya ${place} kati ya ${count} ya hadithi inayofuatana.`,
  );
  const brief = `${name.trim() || companyName() || 'Our business'}. ${part}`;
  return adsData.call('POST /ads-manager/ai/compose', {
    body: {
      brief,
      url: url.trim(),
      objective: 'video_views',
      language: language.value,
      targets: [{ platform: 'meta' }],
      businessName: companyName(),
      mediaIds: [mediaId],
    },
  });
}

function WriteButton({ form }: { form: FormState<Story> }) {
  const progress = useSignal('');
  // Rows without a video are skipped and not counted. With videos in rows 1 and 3 only, the one in
  // row 3 is part 2 of 2.
  const picked = form.values.steps.map(({ mediaId }) => mediaId).filter(Boolean);
  async function writeAll() {
    // The steps as they were before the first request. `withWords` compares against them to tell
    // words typed since then from words it may replace.
    const asked = form.values.steps;
    // One request at a time, so the progress text names the video being worked on and each merge
    // starts from the result of the one before.
    for (const [index, mediaId] of picked.entries()) {
      progress.value = lang(
        `Watching video ${index + 1} of ${picked.length}…`,
        `Inatazama video ${index + 1} kati ya ${picked.length}…`,
      );
      // A request without an answer leaves its step alone, and the loop goes on to the next video.
      const copy = (await answerOf(composeStep(form.values, mediaId, index + 1, picked.length), 'copy'))?.copy?.meta;
      // Reads `form.values.steps` anew after the wait. Merging into `asked` instead would throw
      // away what was typed or written meanwhile.
      if (copy) form.set({ steps: withWords(form.values.steps, asked, mediaId, copy) });
    }
  }
  return (
    <Button size="small" icon={Sparkles} disabled={picked.length === 0} busyLabel={progress.value} onClick={writeAll}>
      {lang('Write the words with AI', 'AI iandike maneno')}
    </Button>
  );
}

type Step = Story['steps'][number];

function Steps({ form }: { form: FormState<Story> }) {
  // The words belong to their video: another one does not take them over, and the first gets them back.
  const written = useRef(new Map<string, Step>());
  // Say video A has the headline "Hello". Picking B stores A's words and empties the fields;
  // picking A again brings "Hello" back. `step` holds the row as it was before this pick, which is
  // why its `mediaId` still names the old video.
  function pick(fields: Fields<Step>, step: Step, mediaId: string) {
    fields.mediaId.value = mediaId;
    // A row that had no video keeps its words: what was typed first now belongs to the video just
    // picked.
    if (!step.mediaId) return;
    // Storing comes before looking up, so picking the same video again finds its current words
    // instead of emptying them.
    written.current.set(step.mediaId, step);
    const { headline, primaryText } = written.current.get(mediaId) ?? newStep();
    fields.headline.value = headline;
    fields.primaryText.value = primaryText;
  }
  const [video, headline, text] = [
    lang('Video', 'Video'),
    lang('Headline', 'Kichwa'),
    lang('Main text', 'Maandishi makuu'),
  ];
  return (
    <Loaded resource={mediaLibrary()}>
      {(library) => {
        // The account is looked up at each drawing, so the videos on offer follow the account
        // chosen above. Fewer than two of them brings up the hint.
        const { clientId } = accountOf(form.values) ?? {};
        const offered = library.filter((media) => isVideo(media) && isFor(clientId, media));
        const videos = offered.map((media) => ({ value: media.mediaId, label: mediaLabel(media) }));
        return (
          <RowsField
            field={form.fields.steps}
            label={lang('Videos, in the order of the story', 'Video, kwa mpangilio wa hadithi')}
            hint={
              videos.length < 2 &&
              lang(
                'Upload at least two videos to the creative library first.',
                'Pakia angalau video mbili kwenye maktaba kwanza.',
              )
            }
            labelAction={<WriteButton form={form} />}
            wide
            reorder
            minRows={2}
            maxRows={10}
            newRow={newStep}
            addLabel={lang('Add video', 'Ongeza video')}
            columns={[
              {
                header: video,
                cell: (row, step) => (
                  <SelectField
                    aria-label={video}
                    required
                    options={videos}
                    value={step.mediaId}
                    onChange={(id) => pick(row, step, id)}
                  />
                ),
              },
              { header: headline, cell: (row) => <TextField field={row.headline} aria-label={headline} /> },
              { header: text, cell: (row) => <TextField field={row.primaryText} aria-label={text} /> },
            ]}
          />
        );
      }}
    </Loaded>
  );
}

/**
 * Name, country, address and steps are reshaped here; the other values go out as the form holds
 * them. An empty name becomes the general word for a story. A country typed as "ke" is sent as
 * "KE", and an empty one as "TZ".
 */
function saveStory({ name, country, url, steps, ...story }: Story) {
  // Without an address the steps get neither a destination nor a button. With one, every step gets
  // the same pair.
  const link = url.trim() ? { destinationUrl: url.trim(), callToAction: 'LEARN_MORE' } : {};
  const body = {
    ...story,
    name: name.trim() || storyWord(),
    targeting: { geoLocations: [country.trim().toUpperCase() || 'TZ'], ageMin: 18, ageMax: 65 },
    steps: steps.map((step) => ({ ...step, ...link })),
  };
  return worded(adsData.call('POST /ads-manager/journeys/video-sequence', { body }));
}

export async function openStoryForm(): Promise<void> {
  // `firstValues` picks the account and its currency from the loaded accounts, so the form must
  // wait for them. If loading gives nothing, no form opens.
  if (!(await forDialog(answerOf(accounts().load())))) return;
  void openFormDialog({
    title: storyWord(),
    description: lang(
      'People who watch enough of one video on Meta are shown the next.',
      'Wanaotazama video moja vya kutosha kwenye Meta huonyeshwa inayofuata.',
    ),
    size: 'large',
    submitLabel: lang('Create story', 'Unda hadithi'),
    initial: firstValues(),
    // Written as "not above 0" so that an emptied field is caught along with 0. The budget starts
    // at 0, so an amount has to be typed.
    validate: ({ budgetTzs }) => ({ budgetTzs: !(budgetTzs > 0) && ADS_WORDS.budgetNeeded() }),
    body: (form) => (
      <>
        <TextField field={form.fields.name} label={WORDS.name()} placeholder={storyWord()} />
        <SelectField
          field={form.fields.adAccountId}
          label={ADS_WORDS.account()}
          required
          placeholder={ADS_WORDS.noAccount()}
          options={accountOptions('meta')}
          // 50,000 shillings a day must not become 50,000 dollars.
          onChange={(id) => {
            // Compared with the currency still in the form, so this must come before the new one
            // is set. Between two accounts with the same currency the budget stays.
            const currency = currencyOf(id);
            if (currency !== form.values.currency) form.set({ currency, budgetTzs: 0 });
            // Steps whose video does not fit the new account's client lose the video but keep
            // their words. The required select then asks for another one.
            form.set({
              steps: form.values.steps.map((step) => (isVideoFor(id, step) ? step : { ...step, mediaId: '' })),
            });
          }}
        />
        <NumberField
          field={form.fields.budgetTzs}
          label={lang('Daily budget', 'Bajeti ya siku')}
          prefix={form.values.currency}
        />
        <TextField field={form.fields.country} label={lang('Country code', 'Msimbo wa nchi')} maxLength={2} />
        <SelectField
          field={form.fields.threshold}
          label={lang('Moves on after watching', 'Huendelea akishatazama')}
          options={[3, 25, 50, 75, 95].map((value) => ({ value, label: thresholdText(value) }))}
        />
        <NumberField
          field={form.fields.retentionDays}
          label={lang('Restarts after (days)', 'Huanza upya baada ya (siku)')}
          whole
          min={1}
          max={365}
          required
        />
        <TextField field={form.fields.url} type="url" wide label={lang('Website (optional)', 'Tovuti (si lazima)')} />
        <Steps form={form} />
      </>
    ),
    submit: saveStory,
    success: lang(
      'Story created as drafts. Publish & chain it from the funnel card.',
      'Hadithi imeundwa kama rasimu. Ichapishe na uiunganishe kutoka kadi yake.',
    ),
  });
}
