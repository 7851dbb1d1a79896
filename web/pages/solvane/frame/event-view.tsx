/*
 * Wraps a tab so that it is drawn only with a loaded workspace. The component that `eventView`
 * returns waits for the event list, then for a selection, then for the workspace, and shows
 * `WithoutEvent` when the list is empty. The tab gets the workspace as a prop and needs no loading
 * checks for it.
 */
import { PartyPopper, Plus } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import type { Resource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { eventList, selectedEventId, type Workspace, workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';

export interface InEvent {
  workspace: Workspace;
}

function NoEvent() {
  const newEvent = (
    <Button id="btnEmptyNewEvent" variant="primary" icon={Plus} onClick={() => runPageAction('new-event')}>
      {EVENT_WORDS.newEvent()}
    </Button>
  );
  return (
    <Screen title={lang('Welcome to Vexla Events', 'Karibu Vexla Events')}>
      <Card>
        <EmptyState
          icon={PartyPopper}
          tone="accent"
          title={lang('No event yet', 'Bado hakuna tukio')}
          action={newEvent}
        >
          {lang(
            'Create your event to keep its guests, pledges, payments and preparations in one place.',
            'Unda tukio lako ili kuweka waalikwa, ahadi, malipo na maandalizi yake mahali pamoja.',
          )}
        </EmptyState>
      </Card>
    </Screen>
  );
}

/**
 * A tab about the selected event: drawn once that has loaded, and afresh for another. Its own `reads` go out beside those
 * of the event, not after them.
 */
export function eventView(
  Tab: ComponentType<InEvent>,
  reads: Pick<Resource<unknown>, 'load'>[] = [],
  WithoutEvent: ComponentType = NoEvent,
): ComponentType {
  function Selected() {
    // The list can be there before an event is selected, and the skeleton fills that gap.
    if (!selectedEventId.value) return <Skeleton lines={6} />;
    return (
      <Loaded resource={workspace} failed={lang('Could not load this event.', 'Imeshindwa kupakia tukio hili.')}>
        {(loaded) => <Tab key={loaded.event.id} workspace={loaded} />}
      </Loaded>
    );
  }
  return () => {
    useLayoutEffect(() => {
      // Runs once per mount. `peek` reads the selection without subscribing to it, and with none
      // selected nothing is requested. The loads are not awaited here, so a tab has to cope with a
      // read that is still on its way, as the expense list does with its missing total.
      if (selectedEventId.peek()) for (const read of reads) void read.load();
    }, []);
    return <Loaded resource={eventList}>{(events) => (events.length > 0 ? <Selected /> : <WithoutEvent />)}</Loaded>;
  };
}
