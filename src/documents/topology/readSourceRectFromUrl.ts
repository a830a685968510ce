import { z } from 'zod';
import type { PageRegion } from '../viewer/PageRegion.ts';

const share = z.number().min(0).max(1);
/** Tolerance for values that were rounded when the link was created. */
const EDGE = 1.001;

const SourceRect = z
  .object({ x: share, y: share, width: share, height: share })
  .refine(({ x, y, width, height }) => x + width <= EDGE && y + height <= EDGE);

/**
 * Returns the place in the document that a link of the project audit leads to. Null if it is missing or malformed.
 */
export function readSourceRectFromUrl(parameters: URLSearchParams): PageRegion | null {
  const pageNumber = Number(parameters.get('sourcePage'));
  const rectangle = SourceRect.safeParse(parseJson(parameters.get('sourceRect')));
  if (!rectangle.success || !Number.isInteger(pageNumber) || pageNumber < 1) return null;
  return { id: 'audit-source', pageNumber, ...rectangle.data };
}

function parseJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
