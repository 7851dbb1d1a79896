import type { ComponentChildren } from 'preact';
import type { Geometry } from '#contract/farming/map/geometry.ts';

export interface FeatureStyle {
  color: string;
  weight: number;
  opacity?: number;
  fill?: boolean;
  fillColor?: string;
  fillOpacity?: number;
  dashArray?: string;
  /** Of a point, in pixels. */
  radius?: number;
  className?: string;
}

export interface FeatureLabel {
  title: string;
  detail?: string;
  className?: string;
  /** Shown also while labels are off. */
  always?: boolean;
  /** Shown only when the map is zoomed in. */
  small?: boolean;
}

/** A surveyed shape. There may be thousands, so each is drawn once: hand over the same object while it is unchanged. */
export interface MapFeature {
  id: string;
  kind: 'area' | 'line' | 'point';
  geometry: Geometry;
  /** Where a drawing or the 3D view needs a single colour. */
  color: string;
  style: FeatureStyle;
  selectedStyle?: Partial<FeatureStyle>;
  label?: FeatureLabel | undefined;
  popup?: (close: () => void) => ComponentChildren;
}

export interface FeatureContent {
  /** From the bottom up. */
  features?: readonly MapFeature[] | undefined;
  showLabels?: boolean | undefined;
  /** Highlighted while no popup is open. */
  selectedId?: string | undefined;
}
