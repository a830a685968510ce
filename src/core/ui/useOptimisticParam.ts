import { useState } from 'react';

/**
 * Returns a value of the address as the user has last typed it. The address follows with a delay, but its older
 * values never overwrite newer text. Setting the text doesn't change the address: the caller does that.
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
  /** As last seen in the address. */
  readonly inAddress: Text;
  readonly text: Text;
  /** Texts that were sent to the address but haven't appeared there yet. */
  readonly sent: readonly Text[];
}

function followAddress<Text>({ text, sent }: Shown<Text>, inAddress: Text): Shown<Text> {
  const echoed = sent.indexOf(inAddress);
  return echoed < 0
    ? { inAddress, text: inAddress, sent: [] }
    : { inAddress, text, sent: sent.slice(echoed + 1) };
}
