/*
 * Lists the email sequences as cards, each of which can send its due emails, open the editor or
 * delete the sequence. The sequences resource feeds the screen; the card's actions go to the
 * server through runRequest and do not touch the list themselves. New and existing sequences go
 * through the same opener, told apart by whether a sequence is passed.
 */
import { RefreshCw } from 'lucide-preact';
import type { EmailAutomation } from '#contract/messaging/email-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { openEmailAutomation } from '../frame/openers.ts';

/**
 * One list for the module, so coming back to the screen finds the earlier data while useFresh sees
 * to its freshness.
 */
const sequences = messagingData.list('GET /email/automations', 'automations?');

/**
 * Asks the server to send what is due for this one sequence. It starts without a confirmation,
 * unlike deleting.
 */
function runEmailAutomation({ automationId }: EmailAutomation): Promise<boolean> {
  return runRequest({
    request: () => messagingData.call('POST /email/automations/:automationId/run', { params: { automationId } }),
    // A run that sends nothing is a success too: sent 3 reports three emails, and sent 0 says that
    // nothing is due instead of showing an error.
    success: ({ sent }) =>
      sent > 0
        ? lang(`Sent ${counted(sent, 'email')}`, `Barua pepe ${sent} zimetumwa`)
        : lang('Nothing is due', 'Hakuna cha kutuma sasa'),
    failure: failedWith(),
  });
}

/**
 * Names the sequence in the question, since the list can hold several similar cards. No success
 * message is given.
 */
function remove({ automationId, name }: EmailAutomation): Promise<boolean> {
  return runRequest({
    confirm: { message: lang(`Delete the sequence “${name}”?`, `Futa mfululizo “${name}”?`), danger: true },
    request: () => messagingData.call('DELETE /email/automations/:automationId', { params: { automationId } }),
    failure: failedWith(),
  });
}

/**
 * The description joins the number of steps, the stage and the first step's subject. A sequence
 * without steps counts as 0 and has no subject to show. An empty stage reads as lead, the same
 * default the editor uses; English shows the stage's key itself and Swahili its label.
 */
function SequenceCard({ sequence }: { sequence: EmailAutomation }) {
  const { name, audienceStage, steps = [] } = sequence;
  return (
    <Card
      icon={RefreshCw}
      title={name}
      description={dotted(
        lang(counted(steps.length, 'step'), `Hatua ${steps.length}`),
        lang(audienceStage || 'lead', leadStages.label(audienceStage || 'lead')),
        steps[0]?.subject,
      )}
    >
      <Row>
        <Button size="small" onClick={() => runEmailAutomation(sequence)}>
          {lang('Send what is due', 'Tuma zilizofika muda')}
        </Button>
        <Button size="small" variant="ghost" onClick={() => openEmailAutomation(sequence)}>
          {WORDS.edit()}
        </Button>
        <Button size="small" variant="ghost" onClick={() => remove(sequence)}>
          {WORDS.delete()}
        </Button>
      </Row>
    </Card>
  );
}

/**
 * The main action wraps openEmailAutomation in an arrow function, so that no argument from the
 * button can be taken for a sequence to edit. The empty state is shown only once the list has
 * loaded, which keeps a slow or failed load from looking like having no sequences.
 */
export function View() {
  useFresh(sequences);
  return (
    <Screen
      id="tab-automations"
      title={lang('Automations', 'Otomatiki')}
      description={lang(
        'A series of emails for the leads at one stage. Each lead gets each step once.',
        'Mfululizo wa barua pepe kwa watarajiwa wa hatua moja. Kila mmoja hupata kila barua mara moja.',
      )}
      mainAction={{ label: lang('New sequence', 'Mfululizo mpya'), run: () => openEmailAutomation() }}
    >
      <Loaded resource={sequences} failed={lang('Could not load automations.', 'Imeshindwa kupakia otomatiki.')}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState icon={RefreshCw}>{lang('No sequences', 'Hakuna mfululizo')}</EmptyState>
          ) : (
            <Grid>
              {all.map((sequence) => (
                <SequenceCard key={sequence.automationId} sequence={sequence} />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}
