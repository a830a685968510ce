import { Fragment } from 'react';

/** A text that contains the path of a file. If space is short, it breaks after "/" and "_". */
export function PathText({ text }: { readonly text: string }) {
  return text.split(/(?<=[_/])/).map((part, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: parts can be equal, and have no state
    <Fragment key={place}>
      {place > 0 && <wbr />}
      {part}
    </Fragment>
  ));
}
