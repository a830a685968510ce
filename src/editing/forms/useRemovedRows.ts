import { useRemoved } from './useRemoved.ts';

interface Row {
  readonly id: string;
}

interface PageQuery<Listed extends Row> {
  readonly data: { readonly items: readonly Listed[] } | undefined;
  readonly isPlaceholderData: boolean;
}

const NONE: readonly never[] = [];

/** Like `useRemoved`, for one page of a list from the server. `page` identifies the list and its page. */
export function useRemovedRows<Listed extends Row>(
  page: string,
  { data, isPlaceholderData }: PageQuery<Listed>,
): readonly Listed[] {
  const rows = isPlaceholderData ? undefined : data?.items;
  return useRemoved(`${page} ${rows !== undefined}`, rows ?? NONE, ({ id }) => id);
}
