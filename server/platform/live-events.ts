/*
 * Passes events to the listeners of one company, within the memory of this process. `announce`
 * hands the event over for after the commit, and `emit` then calls the matching listeners one
 * after another before it returns. Nothing is kept, so a listener hears only what is emitted while
 * it is subscribed.
 */
import type { TenantContext } from './context.ts';

export interface LiveEvent {
  id: number;
  /** `events.<topic>.<action>` */
  subject: string;
  envelope: { eventType: string; tenantId: string; occurredAt: string; payload: object };
}

type Listener = (event: LiveEvent) => void;

export interface LiveEvents {
  /** Answers the function that ends the subscription. */
  subscribe(tenantId: string, listener: Listener): () => void;
  emit(tenantId: string, topic: string, action: string, payload: object): void;
}

export function createLiveEvents(): LiveEvents {
  // Each subscription is an object of its own, so a function that subscribes twice is called
  // twice, and ending one leaves the other.
  const subscriptions = new Set<{ tenantId: string; listener: Listener }>();
  // Counted across all companies, so the ids that one company sees rise but may have gaps.
  let lastId = 0;

  return {
    subscribe(tenantId, listener) {
      const subscription = { tenantId, listener };
      subscriptions.add(subscription);
      return () => void subscriptions.delete(subscription);
    },
    emit(tenantId, topic, action, payload) {
      lastId += 1;
      // `eventType` holds the topic alone. The action stands only in `subject`, as in
      // `events.orders.created`.
      const envelope = { eventType: topic, tenantId, occurredAt: new Date().toISOString(), payload };
      const event = { id: lastId, subject: `events.${topic}.${action}`, envelope };
      for (const subscription of subscriptions) if (subscription.tenantId === tenantId) subscription.listener(event);
    },
  };
}

/** Tells the company's open pages, once the write is committed. Every member hears it: send ids, not contents. */
export function announce(context: TenantContext, topic: string, action: string, payload: object = {}): void {
  context.db.afterCommit(() => context.events.emit(context.tenantId, topic, action, payload));
}
