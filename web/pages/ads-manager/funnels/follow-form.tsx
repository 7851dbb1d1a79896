/*
 * Opens the form that creates a journey following website visitors on several ad accounts, then
 * shows what became of each item. The accounts are loaded first, since the ticked boxes start from
 * them. While the form is open, the site's tags can be checked for the address and accounts chosen
 * so far. Saving goes through `createJourney`, and its answer feeds `showOutcome`.
 */
import { useSignal } from '@preact/signals';
import { canAdvertise } from '#contract/ads-manager/account.ts';
import type { TagState } from '#contract/ads-manager/targeting-requests.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { accounts, adsData } from '../ads-data.ts';
import { accountOptions, besideAccount, ofLatestClient } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf, worded } from '../frame/failures.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { checkSiteTags, tagLine } from '../frame/site-tags.ts';
import { whyNotBuilt } from './journey-reasons.ts';

const followWord = () => lang('Follow visitors', 'Fuata wageni');

/**
 * Shows the button until an answer arrives, then the list in its place. The form keys this
 * component by address and accounts, so changing either mounts it afresh: the old answer goes and
 * the button comes back. Without that key, results for another address would stay on show.
 */
function TagCheck({ url, adAccountIds }: { url: string; adAccountIds: string[] }) {
  const tags = useSignal<TagState[]>();
  const check = async () => (tags.value = await answerOf(checkSiteTags(url, adAccountIds)));
  return tags.value ? (
    <ItemList>
      {tags.value.map((tag) => (
        <Item
          key={tag.adAccountId}
          leading={<PlatformMark platform={tag.platform} />}
          title={tag.account}
          detail={tagLine(tag)}
        />
      ))}
    </ItemList>
  ) : (
    <Button size="small" disabled={!url || adAccountIds.length === 0} onClick={check}>
      {lang('Check the site’s tags', 'Kagua tagi za tovuti')}
    </Button>
  );
}

/**
 * A saved journey can still hold items that were not built, so each gets its own line: the reason
 * if it has an `error`, else "built".
 */
function showOutcome(items: { platform: string; name: string; error?: string | undefined }[]): void {
  void openDialog(() => (
    <Dialog title={lang('Journey created', 'Safari imeundwa')} footer={<CancelButton>{WORDS.close()}</CancelButton>}>
      <ItemList>
        {items.map(({ platform, name, error }) => (
          <Item
            key={name}
            leading={<PlatformMark platform={platform} />}
            title={name}
            detail={error ? whyNotBuilt(error) : lang('built', 'imeundwa')}
          />
        ))}
      </ItemList>
    </Dialog>
  ));
}

const createJourney = (body: { name: string; url: string; retentionDays: number; adAccountIds: string[] }) =>
  worded(adsData.call('POST /ads-manager/journeys/follow', { body }));

export async function openFollowForm(): Promise<void> {
  // No answer ends it here, before a form opens. An empty list is still a list, so the form opens
  // then too.
  const usable = (await forDialog(answerOf(accounts().load())))?.filter(canAdvertise);
  if (!usable) return;
  const saved = await openFormDialog({
    title: followWord(),
    description: lang(
      'Keeps an audience of your website’s visitors and one of your contacts on each platform.',
      'Hutunza hadhira ya wageni wa tovuti yako na ya anwani zako kwenye kila jukwaa.',
    ),
    submitLabel: lang('Create journey', 'Unda safari'),
    initial: {
      name: followWord(),
      url: '',
      retentionDays: 30,
      adAccountIds: besideAccount(usable, usable[0]?.adAccountId).map(({ adAccountId }) => adAccountId),
    },
    // Gives `false`, meaning no message, once one account is ticked.
    validate: ({ adAccountIds }) =>
      adAccountIds.length === 0 && lang('Choose at least one ad account.', 'Chagua angalau akaunti moja ya matangazo.'),
    columns: 1,
    // Ticks pass through `ofLatestClient` before they are stored, so the form holds its answer and
    // not the raw ticks.
    body: ({ fields, values: { url, adAccountIds }, set }) => (
      <>
        <TextField field={fields.name} label={WORDS.name()} required />
        <NumberField
          field={fields.retentionDays}
          label={lang('Keep people (days)', 'Wabaki (siku)')}
          whole
          min={1}
          max={365}
          required
        />
        <TextField field={fields.url} type="url" wide label={lang('Website', 'Tovuti')} />
        <CheckboxGroupField
          value={adAccountIds}
          onChange={(ticked) => set({ adAccountIds: ofLatestClient(usable, ticked) })}
          wide
          layout="column"
          label={ADS_WORDS.accounts()}
          options={accountOptions()}
        />
        <TagCheck key={url + adAccountIds.join()} url={url.trim()} adAccountIds={adAccountIds} />
      </>
    ),
    submit: createJourney,
  });
  // A form closed without saving gives nothing, and no outcome is shown.
  if (saved) showOutcome(saved.items ?? []);
}
