/*
 * Shows an event's committees as cards, each with its members, and offers adding a committee,
 * adding or removing a member, and texting them all. One resource supplies both committees and
 * members as flat lists, and the screen joins them by committeeId before handing each card its
 * share. Forms are not built here: a new committee goes through a page action, and the member form
 * is loaded when its button is pressed.
 */
import { UserPlus, UsersRound, X } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { type Committee, type CommitteeMember, isCommitteeLeader, PLAIN_MEMBER } from '#contract/solvane/organisers.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { committeeData, eventData } from '../event-data.ts';
import { composeSmsTo } from '../event-sms/sms-mode.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { TAB_NAMES } from '../words.ts';
import { committeeKinds, positions } from './roles.ts';

function Member({ workspace: { params }, member }: InEvent & { member: CommitteeMember }) {
  // Asks for confirmation first, then deletes the membership by its own id.
  const remove = () =>
    runRequest({
      confirm: lang('Remove this person from the committee?', 'Ondoa mtu huyu kwenye kamati?'),
      // The committee's place in the path is a fixed x, so the member id alone says whom to
      // remove. Within one event it must therefore be the id of the membership row, not that of a
      // guest.
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/committees/x/members/:memberId', {
          params: { ...params, memberId: member.id },
        }),
      success: lang('Removed', 'Imeondolewa'),
    });
  // A typed title is shown before a listed position, and a member with neither is labelled as a
  // plain member. The badge's tone is decided separately by isCommitteeLeader, so the wording does
  // not determine the accent.
  return (
    <Item
      leading={<Avatar name={member.fullName} />}
      title={member.fullName}
      detail={dotted(formatPhone(member.phone), member.subRole)}
      trailing={
        <>
          <Badge tone={isCommitteeLeader(member) ? 'accent' : 'neutral'}>
            {member.roleTitle || positions.label(member.position || PLAIN_MEMBER)}
          </Badge>
          <IconButton icon={X} size="small" label={`${WORDS.remove()} — ${member.fullName}`} onClick={remove} />
        </>
      }
    />
  );
}

/**
 * Expects members already narrowed to this committee: their number goes straight into the
 * description, and an empty array brings up the empty state.
 */
function CommitteeCard({
  workspace,
  committee,
  members,
}: InEvent & { committee: Committee; members: CommitteeMember[] }) {
  // The import happens on click, so the dialog's code is not needed to draw the page. The result
  // may be undefined, and then the click opens nothing.
  const addMember = (
    <Button
      size="small"
      icon={UserPlus}
      onClick={async () =>
        (await forDialog(import('./committee-dialogs.tsx')))?.showAddCommitteeMember(workspace, committee)
      }
    >
      {lang('Add member', 'Ongeza mjumbe')}
    </Button>
  );
  return (
    <Card
      title={committee.name}
      description={dotted(committeeKinds.label(committee.kind), members.length)}
      actions={addMember}
      flush
    >
      {members.length === 0 ? (
        <EmptyState compact icon={UsersRound}>
          {lang('No members yet.', 'Bado hakuna wajumbe.')}
        </EmptyState>
      ) : (
        <ItemList>
          {members.map((member) => (
            <Member key={member.id} workspace={workspace} member={member} />
          ))}
        </ItemList>
      )}
    </Card>
  );
}

/**
 * With no committees a hint is shown in place of the grid. A member whose committeeId matches none
 * of the listed committees appears on no card.
 */
function CommitteeList({ workspace }: InEvent) {
  return (
    <Screen
      title={TAB_NAMES.committees()}
      mainAction={{ label: lang('Add committee', 'Ongeza kamati'), run: () => runPageAction('new-committee') }}
      moreActions={[
        {
          label: lang('Text the committees', 'Tuma SMS kwa kamati'),
          // Opens the message composer with the committee audience preset, not with a list of
          // people picked here.
          run: () => composeSmsTo({ audience: 'committee' }),
        },
      ]}
    >
      <Loaded resource={committeeData}>
        {({ committees, members }) =>
          committees.length === 0 ? (
            <Card>
              <EmptyState icon={UsersRound}>
                {lang(
                  'No committees yet. Add one, then its members.',
                  'Bado hakuna kamati. Ongeza moja, kisha wajumbe wake.',
                )}
              </EmptyState>
            </Card>
          ) : (
            <Grid align="start">
              {committees.map((committee) => (
                <CommitteeCard
                  key={committee.id}
                  workspace={workspace}
                  committee={committee}
                  members={members.filter((member) => member.committeeId === committee.id)}
                />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}

/**
 * The resource is named here as well as in Loaded, which ties the view to the same data its body
 * draws.
 */
export const View = eventView(CommitteeList, [committeeData]);
