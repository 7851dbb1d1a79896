/*
 * Draws the sidebar's tree of sections, under headings at the top level and as nested lists below.
 * `SectionRow` and `SectionList` call each other, one level deeper for each open parent. Which row
 * is lit and which lists are open is held in the signals of the section navigation, and a click
 * only changes those through `clickSectionRow`. Pointing at a row already fetches its code, so
 * that the click finds it ready.
 */
import { useComputed, useSignal } from '@preact/signals';
import { ChevronLeft, ChevronRight, Plus } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { classNames } from '#ui/class-names.ts';
import { pageActions, sectionTree } from '../current-page.ts';
import { closeDrawer } from '../frame/sidebar-state.ts';
import { runAction } from '../links/page-actions.ts';
import { onPlainClick } from '../links/plain-click.ts';
import { prefetchSection } from './section-code.ts';
import { SectionIcon } from './section-icon.tsx';
import { clickSectionRow, markedSectionId, openBranch, sectionAddress } from './section-navigation.ts';
import { groupSections, listedSections, type SectionNode } from './section-tree.ts';
import './section-rail.css';

function CreateButton({ actionName }: { actionName: string }) {
  // An action that the page doesn't offer at present has no entry here, and its button is left
  // out.
  const label = pageActions.value.get(actionName)?.label();
  if (!label) return null;

  function create() {
    closeDrawer();
    runAction(actionName);
  }

  // Its name stands in the tooltip alone: the screen's own button, and the search, offer it to a keyboard.
  return (
    <button type="button" class="nav-create" title={label} tabIndex={-1} aria-hidden="true" onClick={create}>
      <Plus size={14} />
    </button>
  );
}

function SectionRow({ node }: { node: SectionNode }) {
  const { id, section } = node;
  // Each row watches only its own two flags, so a move redraws two rows and not the rail.
  const isActive = useComputed(() => markedSectionId.value === id).value;
  // `openBranch` holds the ids from the parent down, so with `reports` and `rcat:tax` in it both
  // rows are open and every other is shut.
  const isOpen = useComputed(() => openBranch.value.includes(id)).value;
  // Unlisted children don't count: a section that has only such children is drawn as a leaf,
  // without arrow or number.
  const children = listedSections(node.children);
  const isParent = children.length > 0;
  const badge = section.badge?.();
  // The create button shows only under a mouse, and a rail of thirty is drawn sooner without it.
  const wasPointedAt = useSignal(false);
  const row = useRef<HTMLDivElement>(null);

  useEffect(() => {
    // Only the lit row watches the list, and only where the rail stands inside a `.sidebar-nav`.
    const list = isActive && row.current?.closest('.sidebar-nav');
    if (!list) return undefined;
    // The pills at the sidebar's foot arrive late and shorten the list, which would hide the open section.
    const observer = new ResizeObserver(() => row.current?.scrollIntoView({ block: 'nearest' }));
    // An observer also reports once when it starts, so a row that has just been lit is brought
    // into sight even if the list keeps its size. With `nearest`, a row in full view doesn't move.
    observer.observe(list);
    // Without this, a row that is no longer lit would go on pulling the list back to itself.
    return () => observer.disconnect();
  }, [isActive]);

  // Shared by the link and the button below, so both kinds of row behave alike. A leaf gets no
  // `aria-expanded` at all, since `false` would announce a list that it doesn't have.
  const control = {
    class: classNames('nav-item', isActive && 'active'),
    'data-vx2-sec': id,
    'aria-current': isActive ? ('page' as const) : undefined,
    'aria-expanded': isParent ? isOpen : undefined,
    onClick: onPlainClick(() => clickSectionRow(node)),
    // The promise can be dropped: a failed load is caught in `prefetchSection`'s own loading and
    // answered with `false`. Offline, nothing is fetched.
    onPointerEnter: () => void prefetchSection(node),
  };
  const content = (
    <>
      {isParent && <ChevronLeft class="rail-back" size={16} aria-hidden="true" />}
      <SectionIcon node={node} />
      <span class="nav-label truncate">{section.label()}</span>
      {badge ? <span class="nav-badge figure">{badge}</span> : null}
      {isParent && (
        <span class="rail-more" aria-hidden="true">
          {children.length}
          <ChevronRight size={14} />
        </span>
      )}
    </>
  );

  // A section with a view has an address and is a real link, which can be opened in a new tab. A
  // category has nothing to show, so it is a button that opens its list. The children of a closed
  // parent are not mounted at all, which keeps a long rail light.
  return (
    <li class={classNames(isOpen && 'rail-open')}>
      <div class="nav-row" ref={row} onPointerEnter={() => (wasPointedAt.value = true)}>
        {node.view ? (
          <a href={sectionAddress(id)} {...control}>
            {content}
          </a>
        ) : (
          <button type="button" {...control}>
            {content}
          </button>
        )}
        {wasPointedAt.value && section.createAction && !isParent && <CreateButton actionName={section.createAction} />}
      </div>
      {isOpen && <SectionList nodes={children} class="rail-sublist" />}
    </li>
  );
}

/**
 * The id as key keeps each row's state, such as having been pointed at, with its section when the
 * list changes.
 */
function SectionList({ nodes, class: className }: { nodes: SectionNode[]; class?: string }) {
  return (
    <ul class={classNames('nav-list plain-list', className)}>
      {nodes.map((node) => (
        <SectionRow key={node.id} node={node} />
      ))}
    </ul>
  );
}

export function SectionRail() {
  // Headings part the top level only. Sections without one form a group that shows no heading
  // line.
  return (
    <div class="section-rail">
      {groupSections(listedSections(sectionTree.value)).map(([heading, nodes]) => (
        <div key={heading} class="nav-group">
          {heading && <p class="nav-heading">{heading}</p>}
          <SectionList nodes={nodes} />
        </div>
      ))}
    </div>
  );
}
