import { useLocation } from 'react-router';
import { ApiError } from '../core/api/ApiError.ts';
import { useHeldWhileDirty } from './forms/useHeldWhileDirty.ts';

interface Query<Item> {
  readonly data: Item | undefined;
  readonly error: unknown;
}

/**
 * The record that a screen is about, for as long as the user may see it. A refresh that merely fails leaves it standing,
 * and so does unsaved input.
 */
export function useShownRecord<Item>({ data, error }: Query<Item>): Item | undefined {
  const { pathname } = useLocation();
  const isClosed = useHeldWhileDirty(isRefusal(error), pathname);
  return isClosed ? undefined : data;
}

/** The server's own word that there is nothing to see here, not a gateway's. */
export function isRefusal(error: unknown): boolean {
  return error instanceof ApiError && error.hasOwnCode && [403, 404, 410].includes(error.status);
}
