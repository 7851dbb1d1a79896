/*
 * Shows the dialog that makes a rule-based contact group or edits the rules of an existing one. At
 * each drawing the form's values are turned into rules, and usePreview asks the server, after a
 * short pause, how many contacts they match. That one reply feeds the count line, the details
 * below it and the question asked before saving rules that match nobody. Saving goes to one of two
 * requests, depending on whether a group was handed in, and the reply is turned into the words of
 * the closing toast.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { ContactGroup } from '#contract/crm/contact.ts';
import type { Rebuilt, RulesPreview } from '#contract/crm/group-requests.ts';
import { type GroupRules, hasRules } from '#contract/crm/group-rules.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { crmData } from '#features/crm-data.ts';
import { failedWith } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { groups } from '../records.ts';
import { RuleInputs } from './rule-fields.tsx';
import { formOf, type RuleForm, rulesOf } from './rule-form.ts';
import './smart-group-builder.css';

export interface BuilderStart {
  /** The group whose rules are edited. Without it a new one is made. */
  group?: ContactGroup;
  /**
   * Starting name for a new group. When a group is given, the name field is not drawn and the name
   * is not sent.
   */
  name?: string;
  /**
   * Rules to start from. When left out, the group's own rules are used, if there is a group.
   */
  filters?: GroupRules;
}

type Values = RuleForm & { name: string; clearExclusions: boolean };

/**
 * How long the conditions must rest before a preview is asked for, so that typing a word doesn't
 * send a request per letter.
 */
const PREVIEW_PAUSE_MS = 300;
const failure = () => failedWith({ fallback: lang('Error', 'Hitilafu') });

/** The reply for these very rules; nothing while it is awaited. */
function usePreview(filters: GroupRules): Result<RulesPreview> | undefined {
  // The rules are a new object at each drawing, so the effect can't depend on the object itself or
  // it would restart every time. Their text changes only when a condition does, since rulesOf adds
  // its keys in a fixed order.
  const asked = JSON.stringify(filters);
  const latest = useSignal<{ asked: string; reply: Result<RulesPreview> } | undefined>(undefined);
  useEffect(() => {
    // Without a condition there is nothing to count, so no request is made and there is nothing to
    // clean up.
    if (!hasRules(filters)) return undefined;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const reply = await crmData.call('POST /crm/contact-groups/preview-filter', { body: { filters, limit: 8 } });
      // A request already under way isn't stopped by the cleanup. Its reply is dropped here, or a
      // slow answer to older rules could replace a newer one.
      if (isCurrent) latest.value = { asked, reply };
    }, PREVIEW_PAUSE_MS);
    // Runs when the rules change or the dialog goes away: a waiting timer is cancelled, and a
    // request already sent loses its right to write.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [asked]);
  // After a change, `latest` still holds the reply to the earlier rules, and comparing the texts
  // hides it until the new one arrives. Going back to the earlier rules in the meantime shows
  // their reply at once.
  return latest.value?.asked === asked ? latest.value.reply : undefined;
}

/**
 * Gives the tone for MatchCount and the text for MatchDetails, so both judge a result alike. No
 * matches is decided by the count, not by the share, because a few matches among very many
 * contacts are a tiny share but still matches. For 100 contacts, 0 matches is danger, 1 to 90 is
 * success without text, and 91 or more is a warning.
 */
function adviceOn(matched: number, share: number) {
  if (matched === 0)
    return {
      tone: 'danger',
      text: lang('Nothing matches — loosen a condition.', 'Hakuna inayolingana — legeza sharti.'),
    } as const;
  if (share <= 90) return { tone: 'success', text: '' } as const;
  return {
    tone: 'warning',
    text: lang(
      'This matches almost every contact — add a condition to narrow it.',
      'Karibu kila anwani inalingana — ongeza sharti.',
    ),
  } as const;
}

interface PreviewProps {
  /**
   * Whether the form holds at least one condition. It is needed beside the reply, which is
   * undefined both with no conditions and while an answer is awaited.
   */
  isSet: boolean;
  reply: Result<RulesPreview> | undefined;
}

/** One line, which stays in view above the field in use. */
function MatchCount({ isSet, reply }: PreviewProps) {
  // Must come before the check for a reply: with no condition no request is sent, and the line
  // would otherwise say it is counting for good.
  if (!isSet)
    return (
      <Notice tone="neutral">
        {lang('Set a condition to see how many contacts match.', 'Weka sharti uone anwani ngapi zinalingana.')}
      </Notice>
    );
  if (!reply) return <Notice tone="neutral">{lang('Counting matches…', 'Inahesabu…')}</Notice>;
  const failed = lang('Preview failed', 'Imeshindwa kuonyesha');
  if (!reply.ok) return <Notice tone="danger">{failureText(reply, { fallback: failed, unreachable: failed })}</Notice>;

  const { matchedCount = 0, totalContacts = 0 } = reply.data;
  const share = wholePercentOf(matchedCount, totalContacts);
  return (
    <Notice tone={adviceOn(matchedCount, share).tone}>
      {lang(
        `${matchedCount} of ${counted(totalContacts, 'contact')} match (${share}%)`,
        `Anwani ${matchedCount} kati ya ${totalContacts} zinalingana (${share}%)`,
      )}
    </Notice>
  );
}

function MatchDetails({ isSet, reply }: PreviewProps) {
  // Waiting and failure are already told by MatchCount, so the details stay empty until there is a
  // good reply.
  if (!isSet || !reply?.ok) return null;
  const { matchedCount = 0, totalContacts = 0, explanation, sampleContacts = [], unknownKeys = [] } = reply.data;
  const share = wholePercentOf(matchedCount, totalContacts);
  const advice = adviceOn(matchedCount, share);
  const names = dotted(...sampleContacts.map(({ fullName }) => fullName || lang('(no name)', '(bila jina)')));
  return (
    <div>
      <div>{explanation}</div>
      <div>{advice.text}</div>
      {names && <div>{lang('e.g. ', 'mf. ') + names}</div>}
      {unknownKeys.length > 0 && (
        <Text tone="warning">
          {lang('Ignored unknown filters: ', 'Masharti yasiyojulikana yamepuuzwa: ') + unknownKeys.join(', ')}
        </Text>
      )}
    </div>
  );
}

/**
 * Builds the toast from the counts of a rebuild. At most one ending is added: with 2 exclusions
 * cleared and 5 remaining, only the 2 are mentioned. With both at zero the counts stand alone.
 */
function rebuiltText({
  groupName,
  memberCount,
  added,
  removed,
  exclusionsCleared = 0,
  remainingExclusions = 0,
}: Rebuilt): string {
  const counts = lang(
    `Rebuilt "${groupName}": ${counted(memberCount, 'member')} (${added} added, ${removed} removed)`,
    `"${groupName}" limesasishwa: wanachama ${memberCount} (${added} wameongezwa, ${removed} wameondolewa)`,
  );
  if (exclusionsCleared > 0)
    return (
      counts +
      lang(
        `, ${counted(exclusionsCleared, 'past removal')} forgotten`,
        `, anwani ${exclusionsCleared} zilizoondolewa kwa mkono zinaruhusiwa tena`,
      )
    );
  if (remainingExclusions === 0) return counts;
  return (
    counts +
    lang(
      `. ${counted(remainingExclusions, 'contact is', 'contacts are')} still held out by past manual removals.`,
      `. Anwani ${remainingExclusions} bado ziko nje kwa kuwa ziliondolewa kwa mkono.`,
    )
  );
}

/** Answers the words of success. */
async function save(values: Values, group: ContactGroup | undefined): Promise<Result<string>> {
  const filters = rulesOf(values);
  // An existing group gets its new rules and is rebuilt in the same request. The group itself is
  // passed as params, from which its groupId fills the path.
  if (group) {
    const body = { filters, rebuild: true, clearExclusions: values.clearExclusions };
    return mapResult(
      await crmData.call('POST /crm/contact-groups/:groupId/filter-rules', { params: group, body }),
      rebuiltText,
    );
  }
  // The trimmed name is both sent and shown in the toast. The form's validation has already
  // refused a name of spaces only.
  const name = values.name.trim();
  return mapResult(
    await crmData.call('POST /crm/contact-groups/from-filter', { body: { targetGroupName: name, filters } }),
    ({ memberCount = 0 }) =>
      lang(
        `Created "${name}" with ${counted(memberCount, 'contact')}`,
        `"${name}" limeundwa likiwa na anwani ${memberCount}`,
      ),
  );
}

/**
 * Clearing is the same request as saving, but with empty filters and without a rebuild, in keeping
 * with the promise that current members are kept. The answer tells the caller whether to close the
 * dialog.
 */
function clearRules(group: ContactGroup): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Remove the rules from this group? It becomes a plain manual list and stops auto-adding contacts. Current members are kept.',
      'Ondoa masharti ya kundi hili? Linakuwa orodha ya kawaida na haliongezi anwani lenyewe. Wanachama waliopo wanabaki.',
    ),
    request: () =>
      crmData.call('POST /crm/contact-groups/:groupId/filter-rules', {
        params: group,
        body: { filters: {}, rebuild: false },
      }),
    success: lang('Rules removed — group is now a manual list', 'Masharti yameondolewa — sasa ni orodha ya kawaida'),
    failure: failure(),
  });
}

function Builder({ group, name = '', filters = group?.filters, close }: BuilderStart & { close: () => void }) {
  // Forgetting past removals starts unticked whenever values are built, so it takes a deliberate
  // tick. Also used to bring the stored group into the form's shape.
  const valuesOf = (rules?: GroupRules): Values => ({ ...formOf(rules), name, clearExclusions: false });
  const form = useForm<Values, string>({
    initial: valuesOf(filters),
    record: editedRecord(groups, 'groupId', group, (stored) => valuesOf(stored.filters)),
    // A missing condition gives one message for the whole form and is reported before the name.
    // The name message belongs to its field, and is asked for only when a new group is made.
    validate(values) {
      if (!hasRules(rulesOf(values))) return lang('Set at least one condition', 'Weka angalau sharti moja');
      return { name: !group && !values.name.trim() && lang('Give the group a name', 'Lipe kundi jina') };
    },
    async submit(values) {
      // `preview` is declared further down, which works because submit runs after the drawing has
      // finished. While the count is awaited or has failed this is not true, so the rules are
      // saved without a question.
      const matchesNobody = preview?.ok && !preview.data.matchedCount;
      const question = lang(
        'No contacts match these rules right now. Save anyway?',
        'Hakuna anwani inayolingana kwa sasa. Hifadhi hata hivyo?',
      );
      // Saying no to the question answers undefined instead of a result, and save is not called.
      return matchesNobody && !(await vxConfirm(question)) ? undefined : save(values, group);
    },
    failure: failure(),
    onSaved(text) {
      close();
      toast(text);
    },
  });
  const { fields } = form;
  // The preview and the save both go through rulesOf, so the contacts counted are those of the
  // rules that would be sent.
  const rules = rulesOf(form.values);
  const preview = usePreview(rules);

  return (
    <FormDialog
      id="sgbOverlay"
      form={form}
      size="large"
      title={
        group
          ? lang(`Rules of ${group.groupName || group.groupId}`, `Masharti ya ${group.groupName || group.groupId}`)
          : lang('New smart group', 'Kundi jipya mahiri')
      }
      description={
        group
          ? lang(
              'A rebuild keeps only the contacts that meet every condition.',
              'Kusasisha kundi hubakiza anwani zinazotimiza kila sharti pekee.',
            )
          : lang(
              'Contacts that meet every condition join by themselves.',
              'Anwani zinazotimiza kila sharti hujiunga zenyewe.',
            )
      }
      submitLabel={group ? lang('Rebuild group', 'Sasisha kundi') : lang('Create group', 'Unda kundi')}
      busyLabel={lang('Working…', 'Inashughulikia…')}
      footer={
        group &&
        hasRules(group.filters) && (
          <Button onClick={async () => (await clearRules(group)) && close()}>
            {lang('Remove rules', 'Ondoa masharti')}
          </Button>
        )
      }
    >
      {group ? (
        <CheckboxField
          wide
          id="sgb-clearExclusions"
          field={fields.clearExclusions}
          label={lang('Forget past manual removals', 'Sahau walioondolewa kwa mkono')}
        />
      ) : (
        <TextField wide id="sgb-name" field={fields.name} required label={lang('Group name', 'Jina la kundi')} />
      )}
      <div id="sgb-preview" class="rules-preview" aria-live="polite">
        <MatchCount isSet={hasRules(rules)} reply={preview} />
      </div>
      <MatchDetails isSet={hasRules(rules)} reply={preview} />
      <RuleInputs fields={fields} />
    </FormDialog>
  );
}

export function openBuilder(start: BuilderStart = {}): Promise<void> {
  return openDialog((close) => <Builder {...start} close={() => close()} />);
}
