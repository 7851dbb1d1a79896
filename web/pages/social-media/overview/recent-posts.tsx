/*
 * Lists at most ten posts, latest date first, with network, time, four measured figures and
 * status. Posts and figures come from two resources: `posts()` feeds the rows, while the snapshots
 * are grouped by post once per render, and each figure cell sums its own group. A row's only
 * action opens the post by its id.
 */
import { providerLabel } from '#contract/social-media/connection.ts';
import { type Metric, metricTotal, type Post } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, numberColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { ProviderDot } from '../connections/providers.tsx';
import { smViewPost } from '../frame/openers.ts';
import { earliestFirst, effectiveDate, postStatuses, postTitle } from '../posts/post-rules.ts';
import { isOfActiveProvider, posts, snapshots } from '../social-data.ts';
import './overview.css';

/**
 * The cut comes after the filter and the sort, so a post of an inactive provider takes no place
 * from another. Sorting goes by `effectiveDate`, so a post planned for next week stands above one
 * created today.
 */
const MOST = 10;

export function RecentPosts() {
  // While this is undefined, `measured &&` below hands undefined to the number cells, which keeps
  // figures that are not known yet apart from a real total.
  const measured = snapshots().data;
  const byPost = Map.groupBy(measured ?? [], ({ postId }) => postId);
  // Once the snapshots are there, a post that has none is totalled over an empty list.
  const metricColumn = (header: string, metric: Metric) =>
    numberColumn<Post>(header, ({ postId }) => measured && metricTotal(byPost.get(postId) ?? [], metric));
  return (
    <RecordList<Post>
      search={false}
      paged={false}
      heading={lang('Recent posts', 'Machapisho ya karibuni')}
      source={partOf(posts(), (all) =>
        all
          .filter(isOfActiveProvider)
          .toSorted((one, other) => earliestFirst(other, one))
          .slice(0, MOST),
      )}
      rowKey={({ postId }) => postId}
      columns={[
        { header: lang('Post', 'Chapisho'), cell: (post) => <div class="recent-post truncate">{postTitle(post)}</div> },
        {
          header: lang('Network', 'Mtandao'),
          // The dot and the name stay on one line, as the row may not wrap.
          cell: ({ provider }) => (
            <Row wrap={false}>
              <ProviderDot provider={provider} />
              {providerLabel(provider)}
            </Row>
          ),
        },
        dateColumn(WORDS.date(), effectiveDate, { withTime: true }),
        metricColumn(lang('Reach', 'Waliofikiwa'), 'reach'),
        metricColumn(lang('Likes', 'Walioipenda'), 'likes'),
        { ...metricColumn(lang('Comments', 'Maoni'), 'comments'), phone: 'hidden' },
        { ...metricColumn(lang('Shares', 'Walioisambaza'), 'shares'), phone: 'hidden' },
        badgeColumn(WORDS.status(), ({ status }) => postStatuses.look(status)),
      ]}
      rowActions={({ postId }) => [{ label: WORDS.view(), run: () => smViewPost(postId) }]}
      empty={lang(
        'No posts yet. Create your first post in the Compose tab.',
        'Bado hakuna machapisho. Unda la kwanza kwenye sehemu ya Andika.',
      )}
    />
  );
}
