/*
 * Lets the user pick one object of a given type from a searchable, paged list. Search text and
 * page are local state and part of the query key, so a change to either loads another list. The
 * chosen id belongs to the caller, and its name is loaded by a separate query. A table maps each
 * type to its URL section and to the kind that this second query needs.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { z } from 'zod';
import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import type { EndpointType, LocationType } from '../core/contracts/enumerations.ts';
import { pageOf, uuid } from '../core/contracts/fields.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { PagedSelect } from '../core/ui/PagedSelect.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { chosenObjectQuery } from './chosenObjectQuery.ts';

interface Props {
  readonly projectId: string;
  readonly type: EndpointType | LocationType;
  /** Empty for none. */
  readonly value: string;
  readonly onChange: (objectId: string) => void;
}

/** The choice of one object of a kind. */
export function ObjectTypePicker(props: Props) {
  // The key remounts the choice when project or type changes, so that page 3 of one list isn't
  // requested from another.
  return <ObjectChoice key={`${props.projectId}/${props.type}`} {...props} />;
}

function ObjectChoice({ projectId, type, value, onChange }: Props) {
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  const { section, kind } = places[type];
  const typeName = t(`reziz.object.${type}`);
  // While the next page or search loads, the previous rows stay visible instead of an empty list.
  const list = useQuery({
    ...readQuery(
      queryKeys.reziz('objects', projectId, type, search, page),
      withQuery(apiPath`/projects/${projectId}/${section}`, { search, page }),
      ObjectPage,
    ),
    placeholderData: keepPreviousData,
  });
  // The chosen object may not be on the page shown, so its name can't be taken from the list.
  const chosen = useQuery(chosenObjectQuery(projectId, kind, value));
  return (
    <PagedSelect
      label={typeName}
      query={list}
      page={page}
      onPage={setPage}
      search={{
        value: search,
        onChange(text) {
          setSearch(text);
          // A narrower search may have fewer pages. React batches both updates, so the new text is
          // never requested with the old page.
          setPage(1);
        },
      }}
      value={value}
      onChange={onChange}
      describe={(object) => nameListed(object) || typeName}
      chosenName={cleanLabel(chosen.data?.selected?.label, typeName)}
    />
  );
}

/**
 * Typed by its literal values, so `places[type]` needs an entry for each type that the props
 * allow.
 */
const places = {
  SCHACHT: { section: 'schachts', kind: 'Schacht' },
  KVZ: { section: 'kvz', kind: 'Kvz' },
  POP: { section: 'pops', kind: 'Pop' },
  MUFFE: { section: 'muffen', kind: 'Muffe' },
} as const;

/** What the lists of all kinds of objects tell about where one is. */
const ListedObject = z.object({
  id: uuid,
  designation: z.string().optional(),
  number: z.string().optional(),
  address: z.string().nullish(),
  schacht: z.object({ number: z.string(), address: z.string() }).optional(),
});
const ObjectPage = pageOf(ListedObject);

/**
 * Joins name and place, leaving out empty parts. With number "7", no address and a schacht "S2" at
 * "Hauptstr. 1", it gives "7 · S2 · Hauptstr. 1" if `cleanLabel` keeps the parts as they are. The
 * result is empty if nothing is known, and the picker then shows the type's name.
 */
function nameListed({ designation, number, address, schacht }: z.infer<typeof ListedObject>): string {
  const place = address ?? (schacht && `${schacht.number} · ${schacht.address}`);
  return [designation ?? number, place]
    .map((part) => cleanLabel(part, ''))
    .filter((part) => part !== '')
    .join(' · ');
}
