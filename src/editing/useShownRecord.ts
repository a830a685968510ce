import { useLocation } from 'react-router';
import { ApiError } from '../core/api/ApiError.ts';
import { useHeldWhileDirty } from './forms/useHeldWhileDirty.ts';

interface Query<Item> {
  readonly data: Item | undefined;
  readonly error: unknown;
}

/**
 * Returns the record of a screen; undefined once the server refuses to show it. The record stays if a refetch fails
 * for another reason, or while a form contains unsaved input.
 */
export function useShownRecord<Item>({ data, error }: Query<Item>): Item | undefined {
  const { pathname } = useLocation();
  const isClosed = useHeldWhileDirty(isRefusal(error), pathname);
  return isClosed ? undefined : data;
}

/** Whether the server itself, and not a gateway, reports that the record doesn't exist or must not be shown. */
export function isRefusal(error: unknown): boolean {
  return error instanceof ApiError && error.hasOwnCode && [403, 404, 410].includes(error.status);
}
