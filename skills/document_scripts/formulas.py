"""Works out the formulas of a new workbook, so that readers which do not calculate see results and not blanks.

Knows cells and ranges, also of other sheets, the operators and the functions below. For anything else there is no result,
and the first program that calculates puts it in.
"""
import math
import re
import statistics

NUMBER = re.compile(r"-?(0|[1-9]\d{0,9})(\.\d+)?")
CELL = r"\$?([A-Za-z]{1,3})\$?(\d+)"
TOKEN = re.compile(
    r"""\s*(?:(?P<number>\d+\.?\d*(?:[eE][-+]?\d+)?|\.\d+)|"(?P<text>(?:[^"]|"")*)"|"""
    r"""(?P<place>(?:'(?:[^']|'')+'!|[^\W\d][\w.]*!)?""" + CELL + r"(?:\s*:\s*" + CELL + r")?)(?![\w(!])|"
    r"""(?P<name>[A-Za-z][\w.]*)|(?P<sign><=|>=|<>|[-+*/^&=<>(),%]))"""
)
LEVELS = [("=", "<>", "<", ">", "<=", ">="), ("&",), ("+", "-"), ("*", "/"), ("^",)]
DEEPEST = 60


class NoResult(Exception):
    """The formula is beyond this script."""


class CellError(Exception):
    """An error that spreadsheets show as the value, such as #DIV/0!"""


class Workbook:
    """`sheets`: the rows of each sheet by its name, all cells as they were written."""

    def __init__(self, sheets):
        self.sheets = {name.lower(): rows for name, rows in sheets.items()}
        self.known = {}
        self.depth = 0

    def value(self, sheet, row, column):
        """Of a cell, counted from 0: a number, text, truth value, or None when it is blank."""
        key = (sheet.lower(), row, column)
        if key[0] not in self.sheets:
            raise NoResult(sheet)
        rows = self.sheets[key[0]]
        text = rows[row][column] if row < len(rows) and column < len(rows[row]) else ""
        if not text.startswith("="):
            return float(text) if NUMBER.fullmatch(text) else text or None
        if key not in self.known:
            self.known[key] = NoResult("a cell that needs itself")
            self.depth += 1
            try:
                if self.depth > DEEPEST:
                    raise NoResult("too many steps")
                result = Formula(self, sheet, text[1:]).result()
                self.known[key] = 0.0 if result is None else result
            except (NoResult, CellError) as error:
                self.known[key] = error
            except (ArithmeticError, ValueError, RecursionError):
                self.known[key] = NoResult(text)
            finally:
                self.depth -= 1
        if isinstance(self.known[key], Exception):
            raise self.known[key]
        return self.known[key]


class Formula:
    """Reads a formula into functions without arguments, so that only the chosen side of an IF is worked out."""

    def __init__(self, book, sheet, text):
        self.book, self.sheet, self.tokens, end = book, sheet, [], 0
        text = text.strip()
        while end < len(text):
            token = TOKEN.match(text, end)
            if not token:
                raise NoResult(text)
            kind = next(kind for kind in ("number", "text", "place", "name", "sign") if token[kind] is not None)
            self.tokens.append((kind, token))
            end = token.end()

    def result(self):
        term = self.level(0)
        if self.tokens:
            raise NoResult("something is left over")
        return single(term())

    def take(self, *signs):
        if self.tokens and self.tokens[0][0] == "sign" and self.tokens[0][1]["sign"] in signs:
            return self.tokens.pop(0)[1]["sign"]
        return None

    def level(self, depth):
        if depth == len(LEVELS):
            return self.part()
        left = self.level(depth + 1)
        while sign := self.take(*LEVELS[depth]):
            left = operation(sign, left, self.level(depth + 1))
        return left

    def part(self):
        if sign := self.take("-", "+"):
            term = self.part()
            return (lambda: -number(term())) if sign == "-" else term
        if self.take("("):
            term = self.level(0)
            if not self.take(")"):
                raise NoResult("an open bracket")
        elif not self.tokens:
            raise NoResult("an end")
        else:
            term = self.single_token(*self.tokens.pop(0))
        while self.take("%"):
            term = (lambda whole: lambda: number(whole()) / 100)(term)
        return term

    def single_token(self, kind, token):
        if kind == "number":
            return lambda: float(token["number"])
        if kind == "text":
            return lambda: token["text"].replace('""', '"')
        if kind == "place":
            return self.place(token["place"])
        name = (token["name"] or "").upper()
        if name in ("TRUE", "FALSE"):
            return lambda: name == "TRUE"
        if name not in FUNCTIONS or not self.take("("):
            raise NoResult(name)
        arguments = []
        while not self.take(")"):
            arguments.append(self.level(0))
            if not self.take(",") and not (self.tokens and self.tokens[0][1]["sign"] == ")"):
                raise NoResult(name)
        return lambda: FUNCTIONS[name](*arguments)

    def place(self, text):
        sheet, _, cells = text.rpartition("!")
        sheet = (sheet[1:-1].replace("''", "'") if sheet.startswith("'") else sheet) or self.sheet
        ends = [(int(row) - 1, column_number(letters)) for letters, row in re.findall(CELL, cells)]
        if len(ends) == 1:
            return lambda: self.book.value(sheet, *ends[0])
        (top, bottom), (left, right) = (sorted(values) for values in zip(*ends))
        if (bottom - top + 1) * (right - left + 1) > 1_000_000:
            raise NoResult(text)
        return lambda: [self.book.value(sheet, row, column) for row in range(top, bottom + 1) for column in range(left, right + 1)]


def column_number(letters):
    total = 0
    for letter in letters.upper():
        total = total * 26 + ord(letter) - 64
    return total - 1


def single(value):
    if isinstance(value, list):
        raise NoResult("a range where one value belongs")
    return value


def number(value):
    value = single(value)
    if isinstance(value, str):
        if not NUMBER.fullmatch(value.strip()):
            raise CellError("#VALUE!")
        return float(value)
    return float(value or 0)


def text_of(value):
    value = single(value)
    if isinstance(value, bool):
        return str(value).upper()
    return "%.15g" % value if isinstance(value, float) else value or ""


def divide(left, right):
    if not right:
        raise CellError("#DIV/0!")
    return left / right


def compare(sign, left, right):
    left, right = single(left), single(right)
    if left is None or right is None:
        blank = "" if isinstance(left, str) or isinstance(right, str) else 0.0
        left, right = (blank if one is None else one for one in (left, right))
    # Numbers come before texts, and those before truth values.
    rank = [(isinstance(one, bool) * 2 or isinstance(one, str), one.lower() if isinstance(one, str) else one) for one in (left, right)]
    below, same = rank[0] < rank[1], rank[0] == rank[1]
    return {"=": same, "<>": not same, "<": below, ">": not below and not same, "<=": below or same, ">=": not below}[sign]


CALCULATIONS = {
    "+": lambda left, right: left + right,
    "-": lambda left, right: left - right,
    "*": lambda left, right: left * right,
    "/": divide,
    "^": lambda left, right: left**right,
}


def operation(sign, left, right):
    if sign == "&":
        return lambda: text_of(left()) + text_of(right())
    if sign in CALCULATIONS:
        return lambda: CALCULATIONS[sign](number(left()), number(right()))
    return lambda: compare(sign, left(), right())


def numbers(arguments):
    """Of ranges only the cells that hold numbers; arguments that stand alone must be some."""
    found = []
    for argument in arguments:
        value = argument()
        if isinstance(value, list):
            found += [one for one in value if isinstance(one, float)]
        elif value is not None:
            found.append(number(value))
    return found


def of_numbers(calculate, empty=0.0):
    return lambda *arguments: float(calculate(found)) if (found := numbers(arguments)) else empty_result(empty)


def empty_result(empty):
    if isinstance(empty, str):
        raise CellError(empty)
    return empty


def rounding(to_whole):
    def rounded(value, digits=lambda: 0.0):
        scale = 10.0 ** int(number(digits()))
        exact = number(value())
        # 1.005 lies a little below itself in binary
        return math.copysign(to_whole(float("%.15g" % (abs(exact) * scale))) / scale, exact)
    return rounded


def choose(condition, chosen, other=lambda: False):
    return (chosen if number(condition()) else other)()


def or_else(value, other):
    try:
        return value()
    except CellError:
        return other()


def matching(cells, condition):
    """The places of the cells that meet a condition such as ">5"."""
    wanted = condition()
    sign, rest = re.fullmatch(r"(<=|>=|<>|[=<>]?)(.*)", wanted, re.S).groups() if isinstance(wanted, str) else ("=", wanted)
    if isinstance(rest, str):
        if re.search(r"[*?~]", rest):
            raise NoResult("a pattern")
        rest = float(rest) if NUMBER.fullmatch(rest) else rest
    def meets(cell):
        is_alike = isinstance(cell, str) == isinstance(rest, str) and cell is not None
        return compare(sign or "=", cell, rest) if is_alike else sign == "<>"
    return [place for place, cell in enumerate(cells) if meets(cell)]


def listed(argument):
    value = argument()
    return value if isinstance(value, list) else [value]


def picked(cells, condition, values):
    tested = listed(cells)
    given = listed(values) if values else tested
    return [given[place] for place in matching(tested, condition) if place < len(given) and isinstance(given[place], float)]


def sum_products(*arguments):
    columns = [[one if isinstance(one, float) else 0.0 for one in listed(argument)] for argument in arguments]
    if len({len(column) for column in columns}) != 1:
        raise CellError("#VALUE!")
    return math.fsum(math.prod(row) for row in zip(*columns))


FUNCTIONS = {
    "SUM": of_numbers(math.fsum),
    "AVERAGE": of_numbers(lambda found: math.fsum(found) / len(found), "#DIV/0!"),
    "MEDIAN": of_numbers(statistics.median, "#NUM!"),
    "MIN": of_numbers(min),
    "MAX": of_numbers(max),
    "PRODUCT": of_numbers(math.prod),
    "COUNT": of_numbers(len),
    "COUNTA": lambda *arguments: float(sum(one is not None for argument in arguments for one in listed(argument))),
    "SUMPRODUCT": sum_products,
    "SUMIF": lambda cells, condition, values=None: math.fsum(picked(cells, condition, values)),
    "COUNTIF": lambda cells, condition: float(len(matching(listed(cells), condition))),
    "AVERAGEIF": lambda cells, condition, values=None: divide(math.fsum(found := picked(cells, condition, values)), len(found)),
    "ROUND": rounding(lambda value: math.floor(value + 0.5)),
    "ROUNDUP": rounding(math.ceil),
    "ROUNDDOWN": rounding(math.floor),
    "INT": lambda value: float(math.floor(number(value()))),
    "ABS": lambda value: abs(number(value())),
    "SQRT": lambda value: math.sqrt(number(value())),
    "POWER": lambda base, exponent: number(base()) ** number(exponent()),
    "MOD": lambda value, by: number(value()) - number(by()) * math.floor(divide(number(value()), number(by()))),
    "IF": choose,
    "IFERROR": or_else,
    "AND": lambda *arguments: all(number(argument()) for argument in arguments),
    "OR": lambda *arguments: any(number(argument()) for argument in arguments),
    "NOT": lambda value: not number(value()),
}
