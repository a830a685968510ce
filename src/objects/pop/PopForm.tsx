import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchAllIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { Pop, PopInput } from '../../core/contracts/pops.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { PopFormFields } from './PopFormFields.tsx';

interface Props {
  readonly projectId: string;
  readonly onSaved: (popId: string) => void;
}

export function PopForm({ projectId, onSaved }: Props) {
  const write = useServerWrite('plannedObject');
  const form = useVersionedForm({
    values: { designation: '', address: '', note: '' },
    contract: PopInput,
    keptAs: `pop-form:${projectId}/new`,
    write,
    send: (body, then) => write.mutate(addPop(projectId, body), then),
    onSaved: (answer) => onSaved(readAnswer(Created, answer).id),
    nameOfCreated: ({ designation }) => designation,
    pathOfCreated: (answer) => objectPath(projectId, 'Pop', readAnswer(Created, answer).id),
  });
  return (
    <VersionedForm form={form}>
      <PopFormFields form={form} />
    </VersionedForm>
  );
}

const FoundPop = Pop.pick({ id: true, designation: true });

function addPop(projectId: string, { designation, address, note }: PopInput) {
  const path = apiPath`/projects/${projectId}/pops`;
  const list = readAllQuery(
    queryKeys.reziz('objects', projectId, 'POP', designation),
    withQuery(path, { search: designation }),
    FoundPop,
  );
  return serverWrite<PopInput>(
    'POST',
    path,
    { designation, address: address || null, note: note || null },
    searchAllIn(list, (pop) => pop.designation === designation),
  );
}
