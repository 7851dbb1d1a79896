/** The id of the element in which the build leaves a page's `SectionStarts`, as JSON. */
export const SECTION_STARTS_ID = 'section-starts';

export interface SectionStart {
  /** What `?tab=` may call it, its id first. The empty name belongs to the section that the page opens on. */
  names: string[];
  /** Places in the page's `files`. */
  files: number[];
  /** Those of the home above it on a phone. */
  homeFiles?: number[];
  reads: string[];
  /** The reads of the whole page can wait. */
  readsAlone?: true;
  /** It is a page's main list, which has tighter limits than its other sections. */
  isMainList?: true;
}

/** What each section needs before it can show, so that the head script can ask for it at once. */
export interface SectionStarts {
  /** Without the leading slash, which would make the service worker fetch them all along with the page. */
  files: string[];
  sections: SectionStart[];
}
