import { useLayoutEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * The text of a field that is kept in a URL parameter; typing adds no history entry. The router renders
 * a new URL late, so a field bound to it directly would lose letters and its caret. Bind the field to
 * this text, and let the list use the router's, which never delays typing.
 */
export function useAddressText(name: string): [text: string, setText: (text: string) => void] {
  const location = useLocation();
  const navigate = useNavigate();
  const [text, setText] = useState(() => presentQuery().get(name) ?? '');

  // biome-ignore lint/correctness/useExhaustiveDependencies: Back, a link or a reset changed the address
  useLayoutEffect(() => setText(presentQuery().get(name) ?? ''), [location, name]);

  const type = (typed: string) => {
    setText(typed);
    const query = presentQuery();
    if (typed === '') query.delete(name);
    else query.set(name, typed);
    navigate(
      { search: query.toString(), hash: location.hash },
      { replace: true, state: location.state },
    );
  };
  return [text, type];
}

/** The browser's own URL, which is never behind. */
const presentQuery = () => new URLSearchParams(window.location.search);
