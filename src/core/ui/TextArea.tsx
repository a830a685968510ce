import type { ComponentProps } from 'react';

/**
 * For longer texts: comments, reasons, notes. Without `autoComplete="off"`, browsers write the typed text to the
 * disk to restore the page after a crash, and it would stay there after the user has signed out.
 */
export function TextArea(attributes: ComponentProps<'textarea'>) {
  // biome-ignore lint/correctness/noRestrictedElements: this is the replacement that the rule asks for
  return <textarea autoComplete="off" {...attributes} />;
}
