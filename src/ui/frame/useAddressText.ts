import { useLayoutEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * The text of a box that lives in a parameter of the address; typing adds no step to the history.
 * The router draws a new address late, and a box bound to it directly would lose letters and its
 * caret. Give this text to the box, and let the list read the router's, which never holds up a key.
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

/** The browser's own, which is never behind. */
const presentQuery = () => new URLSearchParams(window.location.search);
