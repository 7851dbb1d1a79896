/*
 * Lists the audiences, funnel and automations that the AI proposed with the ad, as rows to keep or
 * untick. Each row has a key made from its kind and position, and the draft's `setupOff` records
 * the unticked ones under that key. The tag check in compose.ts writes to the same map, so both
 * places must build audience keys alike.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { SetUpProposal } from '#contract/ads-manager/ai-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { OfFlow } from '../flow.ts';

/**
 * Two audiences, a funnel and one rule give the keys `a0`, `a1`, `f` and `r0`. An audience's hint
 * is the note from the tag check if there is one, else the AI's reason.
 */
function rowsOf({ audiences = [], funnel, rules = [] }: SetUpProposal) {
  const stages = funnel?.stages.map(({ name }) => name) ?? [];
  return [
    ...audiences.map(({ platform, name, tagNote, why }, index) => ({
      key: `a${index}`,
      label: `${platformLabel(platform)} · ${name}`,
      hint: tagNote || why,
    })),
    ...(funnel
      ? [
          {
            key: 'f',
            label: `${funnel.name} · ${lang(counted(stages.length, 'stage'), `hatua ${stages.length}`)}`,
            hint: stages.join(' → '),
          },
        ]
      : []),
    ...rules.map(({ name, why }, index) => ({ key: `r${index}`, label: name, hint: why })),
  ];
}

/**
 * A tick is the reverse of the stored mark: a key that is absent shows as ticked, and unticking
 * `a1` stores `a1: true`. Whether the panel is open is kept in the draft too, so it survives
 * moving between steps.
 */
export function SetUpList({ flow }: OfFlow) {
  const { setup = {}, setupOff, setupOpen } = flow.draft;
  const rows = rowsOf(setup);
  const [audiences, rules] = [setup.audiences?.length ?? 0, setup.rules?.length ?? 0];
  // A draft without a set-up ends here as well, since the empty default gives no rows.
  if (rows.length === 0) return null;
  return (
    <details
      class="ads-panel"
      open={setupOpen}
      onToggle={(event) => flow.change({ setupOpen: event.currentTarget.open })}
    >
      <summary>
        <strong>{lang('AI set-up', 'Maandalizi ya AI')}</strong>{' '}
        <Text size="small" tone="neutral">
          {lang(
            `${counted(audiences, 'audience')} · funnel · ${counted(rules, 'automation')} — created with the ad`,
            `Hadhira ${audiences} · mfumo wa mauzo · kanuni ${rules} — huundwa pamoja na tangazo`,
          )}
        </Text>
      </summary>
      <Stack gap="small">
        <Text size="small" tone="neutral">
          {lang(
            'Untick what you do not want. Automations only suggest: nothing pauses or spends more without you.',
            'Ondoa tiki usichotaka. Kanuni hupendekeza tu: hakuna kinachositishwa wala kutumia zaidi bila wewe.',
          )}
        </Text>
        {rows.map(({ key, label, hint }) => (
          <CheckboxField
            key={key}
            label={label}
            hint={hint}
            value={!setupOff[key]}
            onChange={(ticked) => flow.change({ setupOff: { ...setupOff, [key]: !ticked } })}
          />
        ))}
      </Stack>
    </details>
  );
}
