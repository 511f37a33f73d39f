from art import ink, picture


@picture("movie/Bar", 8, 8)
def bar(pen):
    ink(pen, "000000")
    pen.paint()
