import { CableEditor } from './CableEditor.tsx';
import type { EditorProps, OpenEditor } from './EditorProps.ts';
import { EvsEditor } from './EvsEditor.tsx';
import { MuffeSpliceEditor } from './MuffeSpliceEditor.tsx';
import { ObjectsEditor } from './ObjectsEditor.tsx';
import type { OpenedEditor } from './openedEditor.ts';
import { PopEditor } from './PopEditor.tsx';
import { ReservesEditor } from './ReservesEditor.tsx';

interface Props extends EditorProps {
  readonly editor: OpenedEditor;
  readonly onOpenEditor: OpenEditor;
}

export function EditorSwitch({ editor: { kind, target = '' }, onOpenEditor, ...common }: Props) {
  switch (kind) {
    case 'POP_EDITOR':
      return <PopEditor {...common} />;
    case 'CABLE_EDITOR':
      return <CableEditor {...common} cableId={target} />;
    case 'EVS_EDITOR':
      return <EvsEditor {...common} cableId={target} onOpenEditor={onOpenEditor} />;
    case 'MUFFE_SPLICE_EDITOR':
      return <MuffeSpliceEditor {...common} muffeId={target} />;
    case 'RESERVE_EDITOR':
      return <ReservesEditor {...common} />;
    case 'OBJECT_EDITOR':
      return <ObjectsEditor {...common} />;
  }
}
