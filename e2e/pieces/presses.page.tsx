import { useState } from 'react';
import { ignoreStrayPresses } from '#/shell/strayPresses.ts';
import { Button } from '#/ui/kit/Button.tsx';

ignoreStrayPresses();

/** Elements that replace the one that was pressed, or change into something else. */
export default function PressesPage() {
  const [cups, setCups] = useState(0);
  const [rows, setRows] = useState(['Bench press', 'Squat', 'Row']);
  const [asks, setAsks] = useState(false);
  const [isDeleted, setDeleted] = useState(false);
  const [isOn, setOn] = useState(true);
  const [episode, setEpisode] = useState(1);
  const [shelf, setShelf] = useState(0);
  const [isTicked, setTicked] = useState(false);
  const [doses, setDoses] = useState(0);
  const [isSaving, setSaving] = useState(false);
  const recordDose = () => {
    setDoses(doses + 1);
    setSaving(true);
    // Before the second half of a double press.
    setTimeout(() => setSaving(false));
  };
  return (
    <main style={{ padding: 24, display: 'grid', gap: 12, justifyItems: 'start' }}>
      <h1>Presses</h1>
      <Button onClick={() => setCups(cups + 1)}>+</Button>
      {asks ? (
        <Button key="answer" variant="danger" onClick={() => setDeleted(true)}>
          Yes, delete
        </Button>
      ) : (
        <Button key="question" onClick={() => setAsks(true)}>
          Delete workout
        </Button>
      )}
      <Button onClick={() => setOn(!isOn)}>{isOn ? 'Disable' : 'Enable'}</Button>
      <Button value="shelf" onClick={() => setShelf(shelf + 1)}>
        {['Maybe', 'Yes', 'No'][shelf % 3]}
      </Button>
      <Button value={episode} onClick={() => setEpisode(episode + 1)}>
        Mark watched
      </Button>
      <Button busy={isSaving} onClick={recordDose}>
        Record dose
      </Button>
      <label>
        <input type="checkbox" checked={isTicked} onChange={() => setTicked(!isTicked)} />
        Bread
      </label>
      {rows.map((row) => (
        <Button key={row} onClick={() => setRows(rows.filter((one) => one !== row))}>
          Remove
        </Button>
      ))}
      <output>
        {cups} cups, {rows.length} rows, {isDeleted ? 'deleted' : 'kept'}, {isOn ? 'on' : 'off'},
        episode {episode}, {doses} doses, {isTicked ? 'ticked' : 'open'}, shelf {shelf}
      </output>
    </main>
  );
}
