import { apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import { searchIn } from '../../../core/api/findWritten.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import { Created } from '../../../core/contracts/created.ts';
import { ConnectionInput, type MuffeDetail } from '../../../core/contracts/muffe.ts';
import { tryAnswer } from '../../../core/contracts/readAnswer.ts';
import { TextField } from '../../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../../editing/objectRoute.ts';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { muffeCablesQuery } from '../muffeCablesQuery.ts';
import { muffePath } from '../muffePath.ts';
import { TargetSelect } from './TargetSelect.tsx';

interface Props {
  readonly muffe: MuffeDetail;
  readonly onDone: () => void;
}

/** Connects a closure to a cabinet or to another closure. */
export function ConnectionPicker({ muffe, onDone }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('network');
  const form = useVersionedForm({
    values: { lineIdentifier: '', targetType: 'KVZ', targetId: '' },
    contract: ConnectionInput,
    keptAs: `connection-form:${muffe.projectId}/${muffe.id}`,
    write,
    send(body, then) {
      const path = joinPaths(muffePath(muffe), apiPath`/connections`);
      write.mutate(serverWrite<ConnectionInput>('POST', path, body, searchConnection(muffe, body)), then);
    },
    onSaved: onDone,
    nameOfCreated: ({ lineIdentifier }) => lineIdentifier,
    pathOfCreated: (answer) =>
      objectRoute(muffe.projectId, { kind: 'CableConnection', id: tryAnswer(Created, answer).data?.id }),
  });
  const { targetType, targetId, lineIdentifier } = form.values;

  return (
    <VersionedForm
      form={form}
      saveLabel={t('network.addConnection')}
      canSave={targetId !== '' && lineIdentifier.trim() !== ''}
      onCancel={onDone}
    >
      <label>
        {t('network.targetType')}
        <select
          value={targetType}
          onChange={({ target }) => form.change({ targetType: target.value, targetId: '' })}
        >
          <option value="KVZ">{t('kvz')}</option>
          <option value="MUFFE">{t('network.muffe')}</option>
        </select>
      </label>
      <TargetSelect
        key={targetType}
        muffe={muffe}
        type={targetType === 'MUFFE' ? 'MUFFE' : 'KVZ'}
        value={targetId}
        onChange={(id) => form.change({ targetId: id })}
      />
      <TextField
        label={t('network.lineIdentifier')}
        hint={t('network.lineHint')}
        {...form.text('lineIdentifier')}
        maxLength={100}
        required
      />
    </VersionedForm>
  );
}

/** Finds the new connection if the answer was lost. Its line identifier is unique within the project. */
function searchConnection(muffe: MuffeDetail, { lineIdentifier }: ConnectionInput) {
  return searchIn(muffeCablesQuery(muffe), (now, before) => {
    const made = now.cables.find((cable) => cable.lineIdentifier === lineIdentifier);
    return before.cables.some((cable) => cable.id === made?.id) ? undefined : made;
  });
}
