export interface SealFont {
  size: number;
  bold: boolean;
  italic?: boolean;
}

/** The width of a text in the seal's typeface. */
export type Measure = (text: string, font: SealFont) => number;

export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  width: number;
  height: number;
}

export interface Outline extends Box {
  kind: 'outline';
  elliptic?: boolean;
  radius?: number;
  lineWidth: number;
  dashes?: [dash: number, gap: number];
}

export interface TextLine extends Point {
  kind: 'text';
  text: string;
  font: SealFont;
  baseline: 'alphabetic' | 'middle';
  /** The left edge of each glyph. Without letter spacing the text is set whole, centred on `x`. */
  edges?: number[];
}

export interface ArcGlyph extends Point {
  kind: 'glyph';
  text: string;
  font: SealFont;
  baseline: 'alphabetic' | 'hanging';
  /** In radians. */
  angle: number;
}

/** One thing to draw in ink. The bitmap and the vector file are drawn from the same list of them. */
export type Mark =
  | Outline
  | TextLine
  | ArcGlyph
  | ({ kind: 'logo' } & Box)
  | ({ kind: 'rule'; length: number; lineWidth: number } & Point)
  | { kind: 'star'; points: Point[] };
