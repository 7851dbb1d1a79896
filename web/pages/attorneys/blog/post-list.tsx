/*
 * Lists the blog posts with search, status tabs and, for those who may write, actions to create,
 * edit and delete. The rows come from the shared `blogPosts`. Creating and editing both go through
 * `openPost`, while deleting is confirmed and sent from here.
 */
import { Plus, Sparkles } from 'lucide-preact';
import type { BlogPost } from '#contract/attorneys/website/blog-post.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { blogPosts, openPost, postStatuses } from './blog-data.ts';

/**
 * The question is handed to `runRequest` together with the request, which is wrapped in a function
 * so that building the options does not send it.
 */
function deletePost(post: BlogPost) {
  return runRequest({
    confirm: lang(
      `Delete “${post.title}”? It also leaves the website.`,
      `Futa “${post.title}”? Itaondoka pia kwenye tovuti.`,
    ),
    // The whole post can serve as `params` because it carries the `postId` that the path names.
    request: () => firm.call('DELETE /attorneys/blog-posts/:postId', { params: post }),
    success: lang('Post deleted', 'Makala imefutwa'),
    failure: firmFailure(),
  });
}

/**
 * The date column shows the first date a post has, in the order scheduled, published, updated, so
 * a scheduled time takes precedence over the last change. A post without a status is shown as a
 * draft, just as `draftFromPost` treats it.
 */
export function View() {
  // Without this permission each action below becomes a false value in its place, and the list can
  // only be read. “AI draft” opens the same composer as “New post”, but with the AI writer
  // unfolded from the start.
  const mayWrite = may('diy.write');
  return (
    <Screen
      title={lang('Blog', 'Blogu')}
      description={lang('Articles on the firm’s website', 'Makala kwenye tovuti ya kampuni')}
      mainAction={mayWrite && { label: lang('New post', 'Makala mpya'), icon: Plus, run: () => openPost() }}
      moreActions={[
        mayWrite && { label: lang('AI draft', 'Rasimu ya AI'), icon: Sparkles, run: () => openPost(undefined, true) },
      ]}
    >
      <RecordList<BlogPost>
        source={blogPosts}
        rowKey={(post) => post.postId}
        searchText={({ title, slug, category, excerpt }) => [title, slug, category, excerpt]}
        filters={[{ ...statusFilter<BlogPost>(postStatuses.options()), all: lang('All', 'Zote'), tabs: true }]}
        empty={lang(
          'No blog posts yet. Create one or generate with AI.',
          'Bado hakuna makala. Andika moja au itengeneze kwa AI.',
        )}
        columns={[
          textColumn(lang('Title', 'Kichwa'), (post) => shownName(post.title), {
            strong: true,
            detail: (post) => `/${post.slug}`,
          }),
          textColumn(WORDS.category(), (post) => post.category),
          dateColumn(WORDS.date(), (post) => post.scheduledAt || post.publishedAt || post.updatedAt),
          badgeColumn(WORDS.status(), (post) => postStatuses.look(post.status ?? 'draft')),
        ]}
        rowActions={(post) => [
          mayWrite && { label: WORDS.edit(), run: () => openPost(post) },
          mayWrite && { label: WORDS.delete(), danger: true, run: () => deletePost(post) },
        ]}
      />
    </Screen>
  );
}
