/*
 * Shows the correction requests held in the shared register, filtered by status and with pending
 * ones first. `View` keeps that register fresh and passes its amendments to `Cards`, which holds
 * the chosen status and draws a card for each match. A card sets out what would change, the reason
 * given and a trail of who asked and who decided, and adds decision buttons while the request is
 * pending. The buttons write nothing themselves: they load the correction forms on demand and open
 * the decision dialog there.
 */
import { useState } from 'preact/hooks';
import type { Amendment, Decision } from '#contract/manufacturing/amendment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { applyFailed } from '#features/manufacturing-records/amendment-words.ts';
import { roleName } from '#features/team/role-keys.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { actorName, typeLabel } from '../history/feed.ts';
import { ChangeRows, stopsCounting } from './change-rows.tsx';
import { policy, register } from './register.ts';

/**
 * The keys are values of `amendment.status`. The same entries supply the badge on a card, the
 * wording of the trail and the filter tabs, so a status added here also gains a tab.
 */
const statuses = vocabulary({
  pending: ['Waiting for approval', 'Inasubiri idhini', 'warning'],
  applied: ['Applied', 'Imetekelezwa', 'success'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  cancelled: ['Withdrawn', 'Imeondolewa'],
});

const kinds = vocabulary({ edit: ['Correction', 'Marekebisho'], void: ['Cancellation', 'Kufuta'] });

const modes = vocabulary({ direct: ['At once', 'Papo hapo'], approval: ['With approval', 'Kwa idhini'] });

/**
 * `||` rather than `??`, so that an empty name falls back to the general word as well as a missing
 * one.
 */
const personOf = (userId: string | undefined) => actorName(userId) || lang('a member', 'mwanatimu');

function Decisions({ amendment }: { amendment: Amendment }) {
  const isMine = amendment.requestedByUserId === actingUserId();
  // Without self-approval, an approver who asked for the correction gets only Withdraw, while
  // another approver gets Approve and Reject. With self-approval allowed, the asker who can
  // approve gets all three.
  const mayDecide = policy.value.canApprove && (policy.value.selfApprovalAllowed || !isMine);
  // Takes the decision first and returns the click handler, so the forms are imported on the click
  // and not with the page. If `forDialog` yields nothing, no dialog opens.
  const deciding = (decision: Decision) => async () =>
    (await forDialog(import('./correction-forms.tsx')))?.openDecision(amendment, decision);
  if (!mayDecide && !isMine) {
    return (
      <Text tone="neutral">
        {lang(
          'Waiting for someone who can approve corrections.',
          'Inasubiri mtu mwenye ruhusa ya kuidhinisha marekebisho.',
        )}
      </Text>
    );
  }
  return (
    <Row>
      {mayDecide && (
        <Button variant="primary" onClick={deciding('approve')}>
          {WORDS.approve()}
        </Button>
      )}
      {mayDecide && <Button onClick={deciding('reject')}>{WORDS.reject()}</Button>}
      {isMine && <Button onClick={deciding('cancel')}>{lang('Withdraw', 'Ondoa')}</Button>}
    </Row>
  );
}

function trailOf(amendment: Amendment): string[] {
  const { requestedByRole: role, decidedAt, decisionNote } = amendment;
  const asker = `${lang('Asked by', 'Ameomba')} ${personOf(amendment.requestedByUserId)}${role ? ` (${roleName(role)})` : ''}`;
  const asked = dotted(asker, formatDateTime(amendment.requestedAt));
  // Until there is a decision time the trail is the request line alone, so the decider and the
  // note are read only for a decided request.
  if (!decidedAt) return [asked];
  const decided = dotted(
    `${statuses.label(amendment.status)} — ${personOf(amendment.decidedByUserId)}`,
    formatDateTime(decidedAt),
    amendment.selfApproved && lang('own correction', 'marekebisho yake mwenyewe'),
  );
  return [asked, decided, ...(decisionNote ? [`${lang('Note', 'Maelezo')}: ${decisionNote}`] : [])];
}

function AmendmentCard({ amendment }: { amendment: Amendment }) {
  const { targetLabel, targetType, changeKind, mode, applyError } = amendment;
  const { label, tone } = statuses.look(amendment.status);
  return (
    <Card
      title={targetLabel || typeLabel(targetType)}
      description={dotted(kinds.label(changeKind), mode && modes.label(mode), typeLabel(targetType))}
      actions={<Badge tone={tone}>{label}</Badge>}
    >
      <em>{amendment.reason}</em>
      {changeKind === 'void' ? (
        <Text>{stopsCounting()}</Text>
      ) : (
        <ChangeRows changes={amendment.changes ?? []} of={targetType} />
      )}
      <Text tone="neutral" size="small" block>
        {trailOf(amendment).join('\n')}
      </Text>
      {applyError && (
        <Notice tone="danger" title={applyFailed()}>
          {applyError}
        </Notice>
      )}
      {amendment.status === 'pending' && <Decisions amendment={amendment} />}
    </Card>
  );
}

function Cards({ amendments }: { amendments: Amendment[] }) {
  const [status, setStatus] = useState('');
  // Tab counts and cards share this filter, and both start from the full list. Choosing a tab
  // therefore leaves the counts on the others unchanged.
  const having = (wanted: string) => amendments.filter((amendment) => !wanted || amendment.status === wanted);
  // A pending request against a decided one gives 0 - 1 = -1 and goes first; two of the same sort
  // give 0 and keep the register's order. `toSorted` works on a copy.
  const waitingFirst = having(status).toSorted(
    (one, other) => Number(other.status === 'pending') - Number(one.status === 'pending'),
  );
  const options = [{ value: '', label: lang('All', 'Yote') }, ...statuses.options()];
  return (
    <Stack>
      <Tabs
        label={WORDS.status()}
        value={status}
        onChange={setStatus}
        options={options.map((option) => ({ ...option, count: having(option.value).length }))}
      />
      {waitingFirst.length === 0 && (
        <EmptyState>
          {lang(
            'No corrections here. Ask for one with Edit on any record.',
            'Hakuna marekebisho hapa. Omba kwa Hariri kwenye rekodi yoyote.',
          )}
        </EmptyState>
      )}
      <Grid align="start">
        {waitingFirst.map((amendment) => (
          <AmendmentCard key={amendment.amendmentId} amendment={amendment} />
        ))}
      </Grid>
    </Stack>
  );
}

export function View() {
  useFresh(register);
  return (
    <Screen title={lang('Corrections', 'Marekebisho')}>
      <Loaded resource={register}>{({ amendments = [] }) => <Cards amendments={amendments} />}</Loaded>
    </Screen>
  );
}
