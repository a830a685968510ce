import { useState } from 'react';
import { type Location, useLocation, useNavigate } from 'react-router';

// Two settings changed in one turn both start from the address last drawn; the second must not undo the first.
const writtenQueries = new WeakMap<Location, URLSearchParams>();

/**
 * A list's setting kept in the address, where reload, Back and a copied link find it. Setting any but "page" leads back
 * to page 1. A number is a whole one from 1.
 */
export function useSearchParamState(
  name: string,
  defaultValue: number,
): readonly [number, (value: number) => void];
export function useSearchParamState(
  name: string,
  defaultValue?: string,
): readonly [string, (value: string) => void];
export function useSearchParamState(
  name: string,
  defaultValue: string | number = '',
): readonly [string | number, (value: never) => void] {
  const location = useLocation();
  const navigate = useNavigate();
  const inAddress = new URLSearchParams(location.search).get(name);
  const [state, setState] = useState<Shown>({ inAddress, text: inAddress, sent: [] });
  const current = state.inAddress === inAddress ? state : followAddress(state, inAddress);
  if (current !== state) setState(current);

  function setValue(value: string | number) {
    const query = new URLSearchParams(writtenQueries.get(location) ?? location.search);
    query.set(name, String(value));
    if (name !== 'page') query.set('page', '1');
    writtenQueries.set(location, query);
    setState({ ...current, text: String(value), sent: [...current.sent, String(value)] });
    navigate({ search: query.toString() }, { replace: true, preventScrollReset: true });
  }

  return [
    typeof defaultValue === 'number' ? readCount(current.text, defaultValue) : (current.text ?? defaultValue),
    setValue,
  ];
}

/** The address follows a moment after the typing; its echo must not undo a letter. */
interface Shown {
  /** As last seen. */
  readonly inAddress: string | null;
  readonly text: string | null;
  /** What the address was sent and doesn't show yet. */
  readonly sent: readonly string[];
}

function followAddress({ text, sent }: Shown, inAddress: string | null): Shown {
  const echoed = inAddress === null ? -1 : sent.indexOf(inAddress);
  return echoed < 0
    ? { inAddress, text: inAddress, sent: [] }
    : { inAddress, text, sent: sent.slice(echoed + 1) };
}

function readCount(text: string | null, defaultValue: number): number {
  const value = Number(text);
  return Number.isSafeInteger(value) && value > 0 ? value : defaultValue;
}
