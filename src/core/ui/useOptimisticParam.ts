import { useState } from 'react';

/**
 * What the address says, as far as one has typed it: the address follows a moment later, and its own echo never undoes a
 * letter. Whoever sets the text also sends it to the address.
 */
export function useOptimisticParam<Text extends string | null>(
  inAddress: Text,
): readonly [Text, (text: Text) => void] {
  const [state, setState] = useState<Shown<Text>>({ inAddress, text: inAddress, sent: [] });
  const current = state.inAddress === inAddress ? state : followAddress(state, inAddress);
  if (current !== state) setState(current);

  return [current.text, (text) => setState({ ...current, text, sent: [...current.sent, text] })];
}

interface Shown<Text> {
  /** As last seen. */
  readonly inAddress: Text;
  readonly text: Text;
  /** What the address was sent and doesn't show yet. */
  readonly sent: readonly Text[];
}

function followAddress<Text>({ text, sent }: Shown<Text>, inAddress: Text): Shown<Text> {
  const echoed = sent.indexOf(inAddress);
  return echoed < 0
    ? { inAddress, text: inAddress, sent: [] }
    : { inAddress, text, sent: sent.slice(echoed + 1) };
}
