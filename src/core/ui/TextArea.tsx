import type { ComponentProps } from 'react';

/**
 * Takes longer texts: comments, reasons, notes. What is typed in a field the browser else writes to the disk, to restore
 * the page after a crash, and there it would outlast signing out.
 */
export function TextArea(attributes: ComponentProps<'textarea'>) {
  // biome-ignore lint/correctness/noRestrictedElements: This is the element to use in its place.
  return <textarea autoComplete="off" {...attributes} />;
}
