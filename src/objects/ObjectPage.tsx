import type { ReactNode } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import type { UserRole } from '../core/contracts/accounts.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { QueryState, type ShownQuery } from '../core/ui/QueryState.tsx';
import { openSection, type Sections } from '../editing/openSection.ts';
import { useShownRecord } from '../editing/useShownRecord.ts';

interface Props<Item, Section extends string> {
  readonly query: ShownQuery & { readonly data: Item | undefined };
  readonly sections: Sections<Section>;
  /** The section in the address; undefined for the overview. */
  readonly asked: string | undefined;
  readonly role: UserRole;
  readonly overview: (item: Item) => ReactNode;
  readonly work: (item: Item, section: Section) => ReactNode;
}

/** The online page of one object: an overview, or one section of the work at the object. */
export function ObjectPage<Item, Section extends string>(props: Props<Item, Section>) {
  const { query, sections, asked, role, overview, work } = props;
  const item = useShownRecord(query);
  if (!item) return <QueryState query={query} />;
  if (asked === undefined) return overview(item);
  const section = openSection(sections, asked, role);
  if (section instanceof ApiError) return <ErrorAlert error={section} />;
  return (
    <>
      {work(item, section)}
      <QueryState query={query} />
    </>
  );
}
