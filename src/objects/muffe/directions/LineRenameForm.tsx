import { searchChange } from '../../../core/api/findWritten.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import { ConnectionRenameInput, type MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { TextField } from '../../../core/ui/TextField.tsx';
import { cablePath } from '../../../editing/cables/cablePath.ts';
import { cableQuery } from '../../../editing/cables/cableQueries.ts';
import { useVersionedForm } from '../../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { lineDraftKey } from './directionDrafts.ts';
import { connectionPath } from './directionPath.ts';

interface Props {
  readonly work: MuffeCableWork;
  readonly onDone: () => void;
}

export function LineRenameForm({ work, onDone }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('network');
  const { lineIdentifier, version } = work.connection;
  const form = useVersionedForm({
    values: { lineIdentifier },
    version,
    contract: ConnectionRenameInput,
    keptAs: lineDraftKey(work),
    write,
    send(body, then) {
      const cable = { projectId: work.projectId, id: work.connectionId };
      const outcome = searchChange(cableQuery(cable));
      write.mutate(
        serverWrite<ConnectionRenameInput>('PATCH', connectionPath(work), body, outcome, {
          versionOf: cablePath(cable),
        }),
        then,
      );
    },
    onSaved: onDone,
  });
  return (
    <VersionedForm form={form} onCancel={onDone}>
      <TextField
        label={t('network.lineIdentifier')}
        {...form.text('lineIdentifier')}
        maxLength={100}
        required
      />
    </VersionedForm>
  );
}
