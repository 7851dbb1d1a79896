/*
 * Finds inbox conversations and posts for the page's search and turns them into records that open
 * their target. Both sources are loaded first, then filtered in the browser and cut to a fixed
 * number.
 */
import { holdsTyped } from '#contract/search-text.ts';
import { providerLabel } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { matchesFilters } from '../inbox/conversations.ts';
import { conversations, filters, inbox, NO_FILTERS, openConversation } from '../inbox/inbox-store.ts';
import { posts } from '../social-data.ts';
import { smViewPost } from './openers.ts';

/**
 * Applied to conversations and posts separately, so a search returns up to 16 records,
 * conversations first.
 */
const MOST = 8;

export async function smSearchNavigateToInbox(provider: string, messageId: string): Promise<void> {
  showSection('inbox');
  // Starting from NO_FILTERS drops an earlier search or status that could hide the conversation in
  // the list.
  filters.value = { ...NO_FILTERS, platform: provider };
  await inbox().load();
  // The lookup must follow the load, which fills the list. If the id is not there, the inbox stays
  // open on the provider's tab and no conversation is opened.
  const conversation = conversations.value.find(({ id }) => id === messageId);
  if (conversation) openConversation(conversation);
}

export async function searchRecords(search: string): Promise<SearchRecord[]> {
  await Promise.all([inbox().load(), posts().load()]);
  const messages = conversations.value.filter((conversation) =>
    matchesFilters(conversation, { ...NO_FILTERS, search }),
  );
  const written = (posts().data ?? []).filter(({ body }) => holdsTyped(body, search));
  return [
    ...messages.slice(0, MOST).map(({ id, first }) => ({
      title: first.fromName,
      sub: first.body,
      badge: lang('Inbox', 'Kikasha'),
      open: () => smSearchNavigateToInbox(first.provider, id),
    })),
    ...written.slice(0, MOST).map(({ postId, body, provider }) => ({
      title: body.slice(0, 80),
      sub: providerLabel(provider),
      badge: lang('Post', 'Chapisho'),
      open: () => smViewPost(postId),
    })),
  ];
}
