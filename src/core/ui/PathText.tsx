import { Fragment } from 'react';

/** Text with a file's path in it: where it has no room, it breaks between the parts of its names. */
export function PathText({ text }: { readonly text: string }) {
  return text.split(/(?<=[_/])/).map((part, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: parts can read alike, and have no state
    <Fragment key={place}>
      {place > 0 && <wbr />}
      {part}
    </Fragment>
  ));
}
