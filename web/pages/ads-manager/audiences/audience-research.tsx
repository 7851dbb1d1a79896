/*
 * Asks the backend for audience ideas from a typed brief and lets the user save one as a real
 * audience. The pending request is handed both to the question dialog and to the answer view,
 * which lists the proposals with a save button each. Saving chooses an ad account, asks first when
 * that choice could surprise, posts the audience and then clears the shown output.
 */
import { accountName, canAdvertise } from '#contract/ads-manager/account.ts';
import type { AudienceProposal } from '#contract/ads-manager/audience.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { accounts, adsData } from '../ads-data.ts';
import { besideAccount, clientNameOf } from '../frame/account-options.ts';
import { type AiOutput, showAiAnswer } from '../frame/ai-output.tsx';
import { answerOf, friendlyError, runAds } from '../frame/failures.ts';
import { audienceFromProposal, describeProposal } from './audience-rules.ts';

async function saveProposal(output: AiOutput, proposal: AudienceProposal) {
  // Waits for the accounts to load instead of reading what is there, as the save may be clicked
  // before they have come.
  const listed = await answerOf(accounts().load());
  if (!listed) return;
  const usable = listed.filter(canAdvertise);
  // Sorts by preference, not by list order: with an X and a Google account usable, the Google one
  // is taken. If none of the three platforms is there, the first usable account serves.
  const preferred = ['meta', 'google', 'x'].flatMap((wanted) => usable.filter(({ platform }) => platform === wanted));
  const account = preferred[0] ?? usable[0];
  if (!account) {
    toast(
      lang(
        'Connect an ad account before saving a live audience.',
        'Unganisha akaunti ya matangazo kabla ya kuhifadhi hadhira.',
      ),
      'error',
    );
    return;
  }
  // A shorter list means some usable accounts don't belong beside the chosen one, so the user is
  // told where the audience will go.
  if (besideAccount(usable, account.adAccountId).length < usable.length) {
    const name = dotted(accountName(account), clientNameOf(account));
    const question = lang(
      `The audience is saved to ${name}. For another client's account, choose that client first.`,
      `Hadhira inahifadhiwa kwenye ${name}. Kwa akaunti ya mteja mwingine, chagua mteja huyo kwanza.`,
    );
    // Declining posts nothing and leaves the proposals on screen.
    if (!(await vxConfirm(question, { okText: WORDS.save() }))) return;
  }
  // Account id and platform come from the same record, so they can't disagree.
  const body = { ...audienceFromProposal(proposal), adAccountId: account.adAccountId, platform: account.platform };
  // Clears the whole list of proposals, not just the saved one, and only after a successful save.
  if (await runAds(() => adsData.call('POST /ads-manager/audiences', { body }))) output.value = undefined;
}

/**
 * The pending call itself, not the answer it brings.
 */
type Research = ReturnType<typeof requestResearch>;

const requestResearch = (brief: string) => adsData.call('POST /ads-manager/ai/research-audience', { body: { brief } });

function showProposals(output: AiOutput, reply: Research) {
  // The card is left out when the answer has no `audiences`. Proposals can be plain strings
  // without an id, so the index is their key.
  return showAiAnswer(
    output,
    lang('Research with AI', 'Tafiti kwa AI'),
    reply,
    ({ audiences }) =>
      audiences && (
        <Card title={lang('Proposed audiences', 'Hadhira zinazopendekezwa')}>
          <ItemList>
            {audiences.map((proposal, index) => (
              <Item
                key={index}
                {...describeProposal(proposal)}
                trailing={
                  <Button size="small" onClick={() => saveProposal(output, proposal)}>
                    {WORDS.save()}
                  </Button>
                }
              />
            ))}
          </ItemList>
        </Card>
      ),
  );
}

export async function researchAudiences(output: AiOutput): Promise<void> {
  await askAndSend({
    question: lang('What do you sell, and to whom?', 'Unauza nini, na kwa nani?'),
    request(brief) {
      const reply = requestResearch(brief);
      // Both sides get the same promise, so one brief makes one request. It isn't awaited, because
      // the dialog follows the returned reply by itself.
      void showProposals(output, reply);
      return reply;
    },
    failure: friendlyError,
  });
}
